/*
 * Guards a booking against being repeated when a client sends the same request again. It stores a
 * SHA-256 digest of the body under caller and key: an equal digest skips the booking, a different
 * one gives a 409. Without a key, every request is booked.
 */
import { createHash } from 'node:crypto';
import type { Documents } from '../company/documents';
import { json, noContent, type Reply } from '../http/reply';
import type { Call } from '../http/routes';

/** Runs `book` unless the request's `Idempotency-Key` was booked before. */
export function bookOnce(documents: Documents, { request, caller }: Call, book: () => void): Reply {
  const key = request.header('idempotency-key');
  const owner = `${caller.userId}/${key}`;
  const digest = createHash('sha256').update(request.body).digest('hex');
  const earlier = key && documents.read('idempotency-key', owner).digest;
  if (earlier === digest) return noContent;
  if (earlier) {
    const message = 'The key belongs to another request';
    return json({ message }, 409, { 'X-Idempotency-Cache': 'MISMATCH' });
  }
  // The digest is stored only after the booking, so a booking that throws leaves the key free for
  // another try.
  book();
  if (key) documents.replace('idempotency-key', owner, { digest });
  return noContent;
}
