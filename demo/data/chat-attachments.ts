import { chatMediaKindOf } from '@shared/chat/media';
import { portrait } from '../media/drawings';
import type { MediaFile } from '../media/media-files';
import { jpegOf, squatClip } from '../media/rendering';
import type { Client, DataContext } from './demo-data';
import { filmedSet } from './filmed-set';
import { looksOf } from './portraits';

const SAMPLE_RATE = 8000;
const SECONDS = 4;
const WAVEFORM = Array.from(
  { length: 40 },
  (_, bar) => Math.round(55 + 40 * Math.sin(bar * 0.9) * Math.cos(bar * 0.23)) / 100,
);

/** A hummed tone as loud as the waveform says: a WAV file with one channel of 8 bits. */
export function hum(): Uint8Array {
  const length = SAMPLE_RATE * SECONDS;
  const samples = Uint8Array.from({ length }, (_, at) => {
    const loudness = WAVEFORM[Math.floor((at / length) * WAVEFORM.length)] ?? 0;
    return 128 + 40 * loudness * Math.sin((2 * Math.PI * 196 * at) / SAMPLE_RATE);
  });
  const number = (value: number, bytes: number) => {
    const field = Buffer.alloc(bytes);
    field.writeUIntLE(value, 0, bytes);
    return field;
  };
  const chunk = (name: string, ...content: Uint8Array[]) => {
    const body = Buffer.concat(content);
    return Buffer.concat([Buffer.from(name), number(body.length, 4), body]);
  };
  const [one, rate] = [number(1, 2), number(SAMPLE_RATE, 4)];
  const format = chunk('fmt ', one, one, rate, rate, one, number(8, 2));
  return chunk('RIFF', Buffer.from('WAVE'), format, chunk('data', samples));
}

/** Stores a file of each kind, and returns the columns of the messages that carry them. */
export function addAttachments({ seed, addFile }: DataContext, client: Client) {
  const attach = (
    name: string,
    type: string,
    bytes: MediaFile['bytes'],
    id = seed.id('chat-file', name),
  ) => {
    // Only a transcoded clip plays offline.
    const transcodeMs = type.startsWith('video/') ? 0 : undefined;
    addFile({
      id,
      ownerId: client.id,
      name,
      type,
      bytes,
      transcodeMs,
    });
    return { media_id: id, media_type: chatMediaKindOf(type) };
  };
  const looks = looksOf(seed, client.name, client.gender === 'female');
  const set_video_reference = filmedSet(seed, client);
  const shopping = 'Haferflocken\nMagerquark\nBeeren\nLinsen\nLachs\nBrokkoli\n';
  return {
    image: attach('Nach dem Training.jpg', 'image/jpeg', () => jpegOf(portrait(looks))),
    video: attach('Kniebeuge.webm', 'video/webm', squatClip),
    audio: { ...attach('Sprachnachricht.wav', 'audio/wav', hum()), waveform: WAVEFORM },
    document: attach('Einkaufsliste.txt', 'text/plain', Buffer.from(shopping)),
    setVideo: {
      ...attach('Satz 2.webm', 'video/webm', squatClip, set_video_reference.media_id),
      set_video_reference,
    },
  };
}
