import { appEnvironment } from "../model/appEnvironment.ts";

const scheme = "tv://";

/** Where the image that a document refers to is loaded from. */
export const imageUrlResolver = {
  /** Only images of the online host have a reference that is no address; without that host they
   * have none. */
  getComponentUrlToRawUrl(reference = ""): string | undefined {
    if (!reference.startsWith(scheme)) return reference || undefined;
    const host = appEnvironment.getUserImageUrl();
    return host && `${host}/${reference.slice(scheme.length)}`;
  },
};
