/*
 * Asks the server for the reference to a message's set video and returns it only if it parses and
 * the same user is still signed in.
 */
import { parseSetVideoReference, type SetVideoReference } from '@shared/chat/set-video-reference';
import { isUuid } from '@shared/core/guards';
import { getChatRestService } from '../chat/rest/chat-rest-service';
import { captureIdentity } from '../sdk/identity-guard';

/** Asks the server, which knows whether the user may still see the video. */
export async function getSetVideoReference(messageId: string): Promise<SetVideoReference> {
  if (!isUuid(messageId)) throw new Error('Invalid message reference');
  const identity = captureIdentity();
  const stored = await getChatRestService().getSetVideoReference(messageId);
  // The user may have changed during the request, and this answer belongs to the earlier one.
  identity.assertSame();
  const reference = parseSetVideoReference(stored);
  if (!reference) throw new Error('Set video is unavailable');
  return reference;
}
