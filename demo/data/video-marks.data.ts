/*
 * Puts three marks on the first client's filmed set and registers the sound that one of them
 * plays. Each mark goes through the shared parser before it is stored under the video's id.
 * Without a client, nothing is added.
 */
import { parseAnnotation } from '@shared/media/video-annotation';
import { Collection } from '../company/collection';
import { hum } from './chat-attachments';
import type { DataContext } from './demo-data';
import { filmedDay, filmedSet } from './filmed-set';

/** A comment, a cue and a voice-over on the filmed set. */
export function fill({ seed, addFile, documents, people }: DataContext): void {
  const [client] = people.clients;
  if (!client) return;
  const mediaId = filmedSet(seed, client).media_id;
  const audioMediaId = seed.id('voice-over', mediaId);
  addFile({
    id: audioMediaId,
    ownerId: client.id,
    name: 'Sprachnotiz.wav',
    type: 'audio/wav',
    bytes: hum(),
  });

  const annotations = new Collection(documents, 'video-annotations');
  // The voice-over names the file registered above. Ids are built from the type, so two marks of
  // one type would collide.
  for (const mark of [
    { type: 'comment', timestampMs: 400, text: 'Ist das tief genug?' },
    { type: 'visualCue', timestampMs: 900, x: 0.5, y: 0.68, cueDurationMs: 1000 },
    { type: 'voiceover', timestampMs: 1500, audioMediaId, audioDurationMs: 4000 },
  ]) {
    const annotation = parseAnnotation({
      ...mark,
      id: seed.id('video-mark', mark.type),
      mediaId,
      revision: 1,
      createdBy: client.id,
      createdAt: seed.instant(filmedDay(seed), 20),
    });
    // A mark that the parser turns down is left out without an error.
    if (annotation) annotations.put(mediaId, { ...annotation });
  }
}
