import type { EntityName } from '@shared/sdk/entity-channels';
import type { IconName } from '@/styles/icon-names';

/** `key` is the table, for texts and the filter; the bridge knows only `entity`. */
export const RECYCLABLE_TYPES = [
  { key: 'workout_templates', entity: 'workoutTemplates', icon: 'dumbbell' },
  { key: 'nutrition_templates', entity: 'nutritionTemplates', icon: 'carrot' },
  { key: 'supplement_templates', entity: 'supplementTemplates', icon: 'bottle' },
  { key: 'surveys', entity: 'surveys', icon: 'clipboard' },
  { key: 'tasks', entity: 'tasks', icon: 'check-square' },
  { key: 'exercises', entity: 'exercises', icon: 'dumbbell' },
] as const satisfies readonly { key: string; entity: EntityName; icon: IconName }[];

export type Recyclable = (typeof RECYCLABLE_TYPES)[number];
export type RecyclableType = Recyclable['key'];

export interface DeletedItem {
  readonly id: string;
  /** Empty for a row without name or title. */
  readonly name: string;
  readonly deleted_at: string;
  readonly type: Recyclable;
}
