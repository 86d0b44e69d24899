/*
 * Offers typed calls for the service's course addresses and keeps no state between them. Lists
 * share one path: `get` starts the request, and `answerReader.records` takes the pending answer
 * together with a table that tells the kind of each field. Changes go straight to `httpClient`,
 * whose answer is handed back as it is. The two calls about access keys differ from both: one
 * reads plain text, the other judges by the status.
 */
import { httpClient } from "../../services/httpClient.ts";
import { answerReader, type Fields } from "../answerReader.ts";
import type {
  LtiInsSDoc,
  LtiInsSDocCopy,
  LtiStudent,
  LtiStudentSDoc,
  LtiSubmitDoc,
} from "./types.ts";

/**
 * In these tables a trailing question mark stands on exactly the fields that the types declare as
 * optional, so a change to one belongs in the other too.
 */
const student: Fields<LtiStudent> = { id: "id", fullname: "text" };
const studentDoc: Fields<LtiStudentSDoc> = { id: "id", name: "text", lastUpdated: "time?" };
const insDoc: Fields<LtiInsSDoc> = {
  id: "id",
  oid: "id?",
  name: "text",
  createdDate: "time?",
  needAccessKey: "flag?",
};
const insDocCopy: Fields<LtiInsSDocCopy> = {
  id: "id",
  fullname: "text",
  docId: "id",
  updatedDate: "time?",
};
const submitDoc: Fields<LtiSubmitDoc> = {
  id: "id",
  oid: "id",
  name: "text",
  createdDate: "time?",
};

/**
 * The promise is returned without waiting, since `answerReader.records` is given the pending
 * answer.
 */
const get = (path: string) => httpClient.httpGet(`/api/lti/${path}`);
const asText = { "Content-Type": "text/plain" };

/** The service's side of a course. The instructor and the students ask the same object. */
export const ltiApi = {
  fetchStudents: () => answerReader.records(get("students-overview"), student),
  fetchStudentDocs: (studentId: string) =>
    answerReader.records(get(`std-sdoc/${studentId}`), studentDoc),
  fetchStudentSubmitDocs: (studentId: string) =>
    answerReader.records(get(`doc-submit/${studentId}/overview`), submitDoc),
  fetchStudentDocsByInsSDoc: (id: string) =>
    answerReader.records(get(`ins-sdoc/${id}/students`), insDocCopy),
  /** The instructor's own, or those that the student got. */
  fetchShareInsDocToStds: () => answerReader.records(get("ins-sdoc"), insDoc),
  // The fixed word "current-student" takes the place of the student's id in
  // `fetchStudentSubmitDocs`, so the caller needn't know its own id.
  fetchSubmitDocs: () =>
    answerReader.records(get("doc-submit/current-student/overview"), submitDoc),

  deleteInsSDoc: (id: string) => httpClient.httpDelete(`/api/lti/ins-sdoc/${id}`),
  /** An empty key lets every student in. */
  shareInsToStd: (docId: string, name: string, accessKey: string) =>
    httpClient.httpPost("/api/lti/ins-sdoc", { docId, name, accessKey }),
  shareStdToIns: (docId: string) => setSharedToInstructor(docId, true),
  unshareStdToIns: (docId: string) => setSharedToInstructor(docId, false),
  submitDoc: (type: SubmissionType, docId: string, name: string, data: string) =>
    httpClient.httpPost(`/api/lti/doc-submit/${type}/${docId}`, { name, data }),

  getAccessKey: async (id: string) => (await get(`ins-sdoc/${id}/get-access-key`)).text(),
  // Resolves without a value on status 200 and throws on every other one, even 204, so a caller
  // may go on after the `await` as with an accepted key.
  async verifyAccessKey(id: string, key: string): Promise<void> {
    const path = `/api/lti/ins-sdoc/${id}/verify-access-key`;
    const { status } = await httpClient.httpPost(path, key, asText);
    if (status !== 200) throw new Error("Wrong");
  },
};

/** "lti-ins-doc" for what was opened from a panel of the course. */
export type SubmissionType = "normal" | "lti-ins-doc";

/**
 * Sharing and its withdrawal are the same request and differ in the flag alone.
 */
function setSharedToInstructor(docId: string, shared: boolean) {
  return httpClient.httpPost("/api/lti/std-sdoc/share", { docId, shared });
}
