/** Readers of an exercise's JSON columns. Each takes the value or its JSON and skips what is malformed. */

import { isRecord, isText, textOrNull } from '../core/guards';
import { jsonList, jsonRecord } from '../core/json-column';
import { type MuscleRole, roleForIntensity } from '../training/muscle-roles';
import {
  muscleEngagementId,
  muscleEngagementName,
  muscleEngagementPercent,
  parseMuscleEngagementEntries,
} from './muscle-entries';

export interface MuscleEngagement {
  readonly muscleId: string;
  readonly muscleName: string;
  readonly role: MuscleRole;
  /** In percent. */
  readonly intensity: number;
  /** The role as stored, which the intensity overrules. */
  readonly declaredRole: string;
}

/**
 * Both the type of `MediaRef.type` and the check in `parseMediaRefs` come from this list.
 */
const MEDIA_TYPES = ['image', 'video', 'youtube'] as const;

export interface MediaRef {
  readonly type: (typeof MEDIA_TYPES)[number];
  /** The media id when there is no address; the media cache resolves both. */
  readonly url: string;
  readonly label?: string;
  readonly mediaId?: string;
  readonly thumbnailUrl?: string;
}

export const parseStringArray = (value: unknown): string[] => jsonList(value).filter(isText);

/**
 * Language keys end up in lower case and blank names are left out: `{"DE": "Kniebeuge", "en": "
 * "}` gives `{ de: 'Kniebeuge' }`. If two keys differ only in case, the later one wins.
 */
export const extractLocalizedNameMap = (value: unknown): Record<string, string> =>
  Object.fromEntries(
    Object.entries(jsonRecord(value)).flatMap(([language, name]) =>
      isText(name) && name.trim() !== '' ? [[language.toLowerCase(), name]] : [],
    ),
  );

export function parseMuscleEngagements(value: unknown): MuscleEngagement[] {
  return parseMuscleEngagementEntries(value).flatMap((entry) => {
    const muscleId = muscleEngagementId(entry);
    // In `flatMap`, an empty list drops the entry, while a plain object is added as one item.
    if (!muscleId) return [];
    const intensity = muscleEngagementPercent(entry);
    return {
      muscleId,
      muscleName: muscleEngagementName(entry) ?? muscleId,
      role: roleForIntensity(intensity),
      intensity,
      declaredRole: textOrNull(entry.role) ?? '',
    };
  });
}

export const parseMediaRefs = (value: unknown): MediaRef[] =>
  jsonList(value)
    .filter(isRecord)
    .flatMap((entry) => {
      // Both spellings are accepted; the one with the underscore goes first.
      const mediaId = textOrNull(entry.media_id) ?? textOrNull(entry.mediaId);
      // An entry needs an address or a media id. With only the id, `url` and `mediaId` are the
      // same.
      const url = textOrNull(entry.url) ?? mediaId;
      if (!url) return [];
      // Counts only when `type` is none of the known ones: `{ type: 'clip', media_type: 'video' }`
      // is a video, and without either field it is an image. `youtube` can come from `type` alone.
      const fallbackType = entry.media_type === 'video' ? 'video' : 'image';
      return {
        type: MEDIA_TYPES.find((type) => type === entry.type) ?? fallbackType,
        url,
        ...(isText(entry.label) && { label: entry.label }),
        ...(mediaId && { mediaId }),
        ...(isText(entry.thumbnail_url) && { thumbnailUrl: entry.thumbnail_url }),
      };
    });
