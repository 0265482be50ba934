/*
 * Turns the id of an uploaded file into the columns that a message stores for it, or into none if
 * there is no id.
 */
import { chatMediaKindOf } from '@shared/chat/media';
import type { UnknownRecord } from '@shared/core/guards';
import { notFound } from '../http/refusal';
import type { MediaFiles } from '../media/media-files';
import type { Caller } from '../people/caller';

/** A message's columns for an uploaded file of the caller's company. */
export function attachmentColumns(
  files: MediaFiles,
  caller: Caller,
  mediaId: string | undefined,
): UnknownRecord {
  if (mediaId === undefined) return {};
  const file = files.get(mediaId);
  // A file of another company gets the same answer as an unknown id, so the reply does not reveal
  // that it exists.
  if (!file || file.companyId !== caller.companyId) throw notFound('Medium');
  return { media_id: file.id, media_type: chatMediaKindOf(file.type) };
}
