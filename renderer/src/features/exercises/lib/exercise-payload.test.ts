/*
 * Checks the round trip between form and row, the refusals of the schema and the plan for media
 * links. Data goes in through the schema or `exerciseFormOf`, as these supply the defaults and the
 * stored entries that the payload relies on.
 */
import { expect, it } from 'vitest';
import { exerciseFormOf, exerciseFormSchema } from './exercise-form';
import { exerciseColumnsOf, exerciseFormToPayload } from './exercise-payload';
import { buildExerciseEntityMediaLinks, diffExerciseEntityMediaLinks } from './media-links';

it('writes what is empty as null', () => {
  // The name is the one column that is never null, so it is set apart; the other six must all be
  // null.
  const { name: _, ...rest } = exerciseFormToPayload(exerciseFormSchema.parse({ name: 'Dip' }));
  expect(Object.values(rest)).toEqual(Array(6).fill(null));
});

it('loads from the row all that it wrote', () => {
  const data = exerciseFormSchema.parse({
    name: 'Dip',
    difficulty: 'advanced',
    tags: ['rings'],
    muscleEngagements: [
      { muscleId: 'legs.soleus', muscleName: 'Soleus', role: 'primary', intensity: 80 },
    ],
    mediaRefs: [{ type: 'video', mediaId: 'clip', thumbnailUrl: 'poster', label: 'Side' }],
    categories: ['power'],
    movementPattern: 'jump',
    coachingCues: { safetyNotes: ['Warm up'], tempo: '3-1-1-0' },
    needsSpotter: 'required',
    tracksSides: true,
  });
  // `true` includes the taxonomy columns, without which the category and the movement pattern
  // would be lost. `toMatchObject` tolerates the `key` and `stored` that loading adds to a medium.
  expect(exerciseFormOf({ ...exerciseColumnsOf(data, true), id: 'dip' })).toMatchObject(data);
});

it('keeps what another application stored with a medium, until its address is another one', () => {
  const j_media_refs = [
    { type: 'video', url: 'https://a.example', thumbnail_url: 'A', start_time: 30, label: 'Side' },
    { type: 'video', url: 'https://b.example', thumbnail_url: 'B', start_time: 60 },
    { type: 'image', media_id: 'A', title: 'Grip' },
  ];
  const [side, front, grip] = exerciseFormOf({ id: 'dip', j_media_refs }).mediaRefs;
  // Three changes at once: the last medium moves to the front, one label is cleared and one
  // address is replaced.
  const mediaRefs = [grip, { ...side, label: '' }, { ...front, url: 'https://c.example' }];
  const data = exerciseFormSchema.parse({ name: 'Dip', mediaRefs });
  // The role and order follow the new positions. The cleared label does not return from the stored
  // entry, and the replaced address loses its thumbnail and start time. `toEqual` takes an
  // undefined label as an absent one.
  expect(exerciseFormToPayload(data).j_media_refs).toEqual([
    { type: 'image', media_id: 'A', title: 'Grip', role: 'primary', sort_order: 0 },
    { ...j_media_refs[0], label: undefined, role: 'gallery', sort_order: 1 },
    { type: 'video', url: 'https://c.example', role: 'gallery', sort_order: 2 },
  ]);
});

it.each([
  [{ name: ' ' }, 'Name is required'],
  [{ name: 'x'.repeat(201) }, 'Name too long'],
  [
    { name: 'Dip', mediaRefs: [{ type: 'image', url: 'not-a-url' }] },
    'Must provide a URL or uploaded file',
  ],
])('refuses case %#', (input, message) => {
  expect(exerciseFormSchema.safeParse(input).error?.issues[0]?.message).toBe(message);
});

it('plans the links of uploads only, each once', () => {
  // The entry without an upload and the second A take no position, so B gets order 1 although it
  // stands third in the list.
  const desired = buildExerciseEntityMediaLinks([
    {},
    { mediaId: 'A' },
    { mediaId: 'B' },
    { mediaId: 'A' },
  ]);
  const existing = [
    { id: 'a', media_id: 'A', media_role: 'gallery', sort_order: 3 },
    { id: 'l', media_id: 'L', media_role: 'primary', sort_order: 0 },
  ];
  expect(diffExerciseEntityMediaLinks(existing, desired)).toEqual({
    update: [{ id: 'a', mediaRole: 'primary', sortOrder: 0 }],
    create: [{ mediaId: 'B', mediaRole: 'gallery', sortOrder: 1 }],
    deleteIds: ['l'],
  });
});
