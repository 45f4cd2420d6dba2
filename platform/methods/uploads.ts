/*
 * Gives users presigned URLs for uploading files, whole or in parts. Each method passes the key
 * through `ownKey` first. An upload in parts is begun, gets one URL for each part, and is then
 * joined under the same key and upload id.
 */
import type { UploadMethods } from '../../model/contract/uploads';
import { isDoctorOf } from '../../model/rules/question-doctors';
import { RequestContext, Handlers, isAdmin, notAllowed, requireUser } from '../ddp/handlers';

const MAX_PARTS = 10_000;

/** Returns the key if the caller may upload a file there, and throws otherwise. */
function ownKey(call: RequestContext, key: string): string {
  const { _id } = requireUser(call);
  // "temp/u1/a.png" gives the folder "temp", the owner "u1" and the name "a.png". A name can't
  // contain a slash or start with a dot. Without a match, `name` stays undefined and the key is
  // refused.
  const [, folder, owner, name] = /^(temp|questions)\/(\w+)\/(\w[\w.-]*)$/.exec(key) ?? [];
  // In the "questions" folder, the middle part is the id of a question, not of a user.
  const question = folder === 'questions' && call.questions.get(owner);
  const isTheirs = question
    ? isAdmin(call) || question.owner === _id || isDoctorOf(question, _id)
    : folder === 'temp' && owner === _id;
  if (!name || !isTheirs) throw notAllowed();
  return key;
}

export const uploadMethods = {
  getPresignedUrl: (call, key, type) => call.files.presignedUrl(ownKey(call, key), String(type ?? '')),
  createMultipartUpload: (call, _bucket, key) => call.files.beginParts(ownKey(call, key)),
  createPresignedUploadURLs(call, _bucket, key, uploadId, count) {
    const isBegun = call.files.awaitsParts(ownKey(call, key), uploadId);
    // Written as a negated range so that NaN is refused as well.
    if (!isBegun || !(count >= 0 && count <= MAX_PARTS)) throw notAllowed();
    // Part numbers start at 1.
    const part = (at: number) => `${key}/${uploadId}/${at + 1}`;
    return Array.from({ length: count }, (_, at) => call.files.presignedUrl(part(at), ''));
  },
  completeMultipartUpload: (call, _bucket, key, uploadId, parts) =>
    call.files.joinParts(ownKey(call, key), uploadId, parts),
  fileExistsBucket: (call, key) => !!call.files.get(ownKey(call, key)),
} satisfies Handlers<UploadMethods>;
