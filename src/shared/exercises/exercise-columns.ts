/** Readers of an exercise's JSON columns. Each takes the value or its JSON and skips what is malformed. */

import { isFiniteNumber, isRecord, isText, textOrNull } from '../core/guards';
import { jsonList, jsonRecord, jsonValue } from '../core/json-column';
import {
  isMuscleRole,
  type MuscleRole,
  ROLE_PERCENT,
  roleForIntensity,
} from '../training/muscle-roles';

export interface MuscleEngagement {
  readonly muscleId: string;
  readonly muscleName: string;
  readonly role: MuscleRole;
  /** In percent. */
  readonly intensity: number;
  /** The role as stored, which the intensity overrules. */
  readonly declaredRole: string;
}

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

export const extractLocalizedNameMap = (value: unknown): Record<string, string> =>
  Object.fromEntries(
    Object.entries(jsonRecord(value)).flatMap(([language, name]) =>
      isText(name) && name.trim() !== '' ? [[language.toLowerCase(), name]] : [],
    ),
  );

export function parseMuscleEngagements(value: unknown): MuscleEngagement[] {
  const stored = jsonValue(value);
  const entries = jsonList(isRecord(stored) ? stored.muscle_engagements : stored);
  return entries.filter(isRecord).flatMap((entry) => {
    const muscleId = textOrNull(entry.muscleId) ?? textOrNull(entry.muscle_id);
    if (!muscleId) return [];
    const declaredRole = textOrNull(entry.role) ?? '';
    const intensity =
      [entry.intensity, entry.engagement_percentage].find(isFiniteNumber) ??
      ROLE_PERCENT[isMuscleRole(declaredRole) ? declaredRole : 'secondary'];
    const muscleName = textOrNull(entry.muscleName) ?? textOrNull(entry.muscle_name) ?? muscleId;
    return { muscleId, muscleName, role: roleForIntensity(intensity), intensity, declaredRole };
  });
}

export const parseMediaRefs = (value: unknown): MediaRef[] =>
  jsonList(value)
    .filter(isRecord)
    .flatMap((entry) => {
      const mediaId = textOrNull(entry.media_id) ?? textOrNull(entry.mediaId);
      const url = textOrNull(entry.url) ?? mediaId;
      if (!url) return [];
      const fallbackType = entry.media_type === 'video' ? 'video' : 'image';
      return {
        type: MEDIA_TYPES.find((type) => type === entry.type) ?? fallbackType,
        url,
        ...(isText(entry.label) && { label: entry.label }),
        ...(mediaId && { mediaId }),
        ...(isText(entry.thumbnail_url) && { thumbnailUrl: entry.thumbnail_url }),
      };
    });
