/*
 * Turns validated form data into the columns of an exercise row. `exerciseFormToPayload` writes
 * the basic columns, and `exerciseColumnsOf` adds coaching cues, flags and, for a company's
 * exercise, the taxonomy. Media are merged with the entry they were loaded from, so that fields
 * the form does not know survive a save.
 */
import type { ExerciseRow } from '@shared/exercises/list-item';
import { ROLE_PERCENT } from '@shared/training/muscle-roles';
import type { ExerciseFormData, FormMediaRef } from './exercise-form';

type Columns = Partial<ExerciseRow>;

/** A cleared field is null, never absent: an absent one would keep its value on the server. */
const orNull = <T>(list: T[]) => (list.length > 0 ? list : null);

/**
 * The keys that the form decides, in each spelling. They are taken out of the stored entry, since
 * a label cleared in the form would otherwise come back from there.
 */
const OWN_MEDIA_KEYS = new Set([
  'type',
  'media_type',
  'url',
  'label',
  'media_id',
  'mediaId',
  'role',
  'sort_order',
]);

/** What other applications keep with a medium, such as a start time. Another address is another medium. */
const foreignFields = ({
  url,
  mediaId,
  stored = {},
}: Pick<FormMediaRef, 'url' | 'mediaId' | 'stored'>) =>
  mediaId || url === stored.url
    ? Object.fromEntries(Object.entries(stored).filter(([key]) => !OWN_MEDIA_KEYS.has(key)))
    : {};

/**
 * `??` keeps an intensity of 0 as a real value; only a missing one falls back to the percentage of
 * the role.
 */
export function exerciseFormToPayload(data: ExerciseFormData) {
  const muscle_engagements = orNull(
    data.muscleEngagements.map(({ muscleId, muscleName, role, intensity }) => ({
      muscle_id: muscleId,
      muscle_name: muscleName,
      role,
      engagement_percentage: intensity ?? ROLE_PERCENT[role],
    })),
  );
  // The stored fields come first, so the form's values win. A loaded medium gets its thumbnail
  // solely through them: once its address changes, the old picture is not carried over.
  const mediaRefs = data.mediaRefs
    .map(({ type, url, label, mediaId, thumbnailUrl, stored }, sort_order) => ({
      ...foreignFields({ url, mediaId, stored }),
      type,
      ...(url && { url }),
      ...(label && { label }),
      ...(mediaId && { media_id: mediaId }),
      ...(!stored && thumbnailUrl && { thumbnail_url: thumbnailUrl }),
      role: sort_order === 0 ? 'primary' : 'gallery',
      sort_order,
    }))
    .filter(({ url, media_id }) => url || media_id);
  return {
    name: data.name,
    description: data.description || null,
    instructions: data.instructions || null,
    difficulty: data.difficulty || null,
    tags: orNull(data.tags),
    j_muscle_engagements: muscle_engagements && { muscle_engagements },
    j_media_refs: orNull(mediaRefs),
  };
}

/** All that the form holds. Only a company's exercise has a taxonomy that the form may set. */
export function exerciseColumnsOf(data: ExerciseFormData, isCompanyExercise: boolean): Columns {
  const { formCues, commonMistakes, safetyNotes, breathing, tempo } = data.coachingCues;
  const cues = {
    form_cues: formCues,
    common_mistakes: commonMistakes,
    safety_notes: safetyNotes,
    breathing,
    tempo,
  };
  // For other exercises the taxonomy keys are absent, not null, so their stored values are left
  // alone. The cues are written whole as soon as one text or list has content; `length` serves for
  // both.
  return {
    ...exerciseFormToPayload(data),
    ...(isCompanyExercise && {
      categories: orNull(data.categories),
      movement_pattern: data.movementPattern || null,
      modality: data.modality || null,
    }),
    j_coaching_cues: Object.values(cues).some(({ length }) => length > 0) ? cues : null,
    needs_spotter: data.needsSpotter || null,
    is_unilateral: data.isUnilateral,
    tracks_sides: data.tracksSides,
  };
}
