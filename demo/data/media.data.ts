/*
 * Supplies portraits, body photos and training clips, as files and, for the latter two, as table
 * rows that point to them by media id. Pictures are passed as functions, so drawing and encoding
 * wait until the bytes are asked for. Portraits and body photos derive a client's looks from the
 * same name and gender, which keeps the person recognisable.
 */
import { bodyPhoto, portrait } from '../media/drawings';
import { jpegOf, sidewaysJpegOf, squatClip } from '../media/rendering';
import type { Client, DataContext } from './demo-data';
import { clientHasPortrait, looksOf, portraitId } from './portraits';

const POSES = ['front', 'side_left', 'back'];
/**
 * Oldest first, because addBodyPhotos() counts the rounds still to go from the position.
 */
const PHOTO_DAYS = [-120, -60, -4];

/** The second is still being transcoded when it is first opened. */
const CLIPS = [
  ['Kniebeuge Satz 1.webm', 0],
  ['Kniebeuge Satz 2.webm', 8000],
] as const;

export function fill(context: DataContext): void {
  const { clients } = context.people;
  addPortraits(context);
  for (const client of clients.slice(0, 2)) addBodyPhotos(context, client);
  if (clients[0]) addClips(context, clients[0]);
}

function addPortraits({ seed, addFile, people }: DataContext): void {
  // The filter passes the place in the whole client list, so it has to run on that list and not on
  // a part of it.
  for (const { id, name, gender } of people.clients.filter((_, at) => clientHasPortrait(at))) {
    addFile({
      id: portraitId(seed, id),
      ownerId: id,
      name: 'portrait.jpg',
      type: 'image/jpeg',
      bytes: () => jpegOf(portrait(looksOf(seed, name, gender === 'female'))),
    });
  }
}

function addBodyPhotos({ seed, add, addFile }: DataContext, client: Client): void {
  const looks = looksOf(seed, client.name, client.gender === 'female');
  for (const [round, day] of PHOTO_DAYS.entries()) {
    // Runs 2, 1, 0: the weight snapshots lie 3, 1.5 and 0 kg above today's, and the drawing gets
    // 236, 218 and 200, so numbers and pictures shrink together.
    const toGo = PHOTO_DAYS.length - 1 - round;
    for (const [minute, pose] of POSES.entries()) {
      const media_id = seed.id('body-photo', client.id, day, pose);
      const captured_at = seed.instant(day, 6, minute);
      const isLatestFront = toGo === 0 && pose === 'front';
      const row = {
        id: seed.id('body-photo-row', media_id),
        user_id: client.id,
        created_by: client.id,
        media_id,
        pose,
        caption: isLatestFront ? 'Morgens, nüchtern' : null,
        captured_at,
        weight_kg_snapshot: client.weightKg + toGo * 1.5,
        body_fat_pct_snapshot: (client.gender === 'female' ? 25 : 17) + toGo,
      };
      add('body_photos', row, captured_at);
      // One photo, the newest from the front, is encoded sideways; the others take the plain path.
      const encode = isLatestFront ? sidewaysJpegOf : jpegOf;
      addFile({
        id: media_id,
        ownerId: client.id,
        name: `${pose}.jpg`,
        type: 'image/jpeg',
        bytes: () => encode(bodyPhoto(looks, pose, 200 + toGo * 18)),
      });
    }
  }
}

function addClips({ seed, add, addFile }: DataContext, client: Client): void {
  for (const [name, transcodeMs] of CLIPS) {
    // Derived from the file name without the client, so a second client's clips would get the same
    // ids.
    const media_id = seed.id('clip', name);
    const uploaded_at = seed.instant(-2, 17);
    const type = 'video/webm';
    const id = seed.id('upload', media_id);
    add(
      'file_uploads',
      {
        id,
        user_id: client.id,
        media_id,
        uploaded_by: client.id,
        is_public: false,
        filename: name,
        original_filename: name,
        mime_type: type,
        uploaded_at,
      },
      uploaded_at,
    );
    addFile({
      id: media_id,
      ownerId: client.id,
      name,
      type,
      transcodeMs,
      bytes: squatClip,
    });
  }
}
