/** One file on its way into an image: the next image view that mounts takes and uploads it. */
export const imageUploadSlot: { requestFileUpload: File | undefined } = {
  requestFileUpload: undefined,
};
