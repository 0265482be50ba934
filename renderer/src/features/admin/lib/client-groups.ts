import { asRecord, textOrNull } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import type { TableRow } from '@shared/sdk/table-row';
import { MARK_COLORS } from '@/components/color-choice';

export const MAX_GROUP_NAME_LENGTH = 100;

export interface ClientGroupInput {
  readonly name: string;
  readonly color: string;
  readonly description: string;
  readonly abbreviation: string;
  readonly default_trainer_id: string | null;
  /** A feature without an entry is on. */
  readonly feature_settings: Readonly<Record<string, boolean>>;
  /** Only to remove the picture: a new one is uploaded after saving. */
  readonly image_url?: null;
}

export interface ClientGroup extends Omit<ClientGroupInput, 'image_url'> {
  readonly id: string;
  readonly image_url: string | null;
}

export const clientGroupOf = (row: TableRow<'client_groups'>): ClientGroup => ({
  id: row.id,
  name: row.name ?? '',
  color: row.color ?? '',
  description: row.description ?? '',
  abbreviation: row.abbreviation ?? '',
  default_trainer_id: row.default_trainer_id ?? null,
  feature_settings: Object.fromEntries(
    Object.entries(jsonRecord(row.feature_settings)).map(([feature, isOn]) => [
      feature,
      isOn !== false,
    ]),
  ),
  image_url: row.image_url ?? null,
});

/** The form's starting values, for an existing group or a new one. */
export const groupInputOf = (group?: ClientGroup): ClientGroupInput => ({
  name: group?.name ?? '',
  color: group?.color || MARK_COLORS[0][1],
  description: group?.description ?? '',
  abbreviation: group?.abbreviation ?? '',
  default_trainer_id: group?.default_trainer_id ?? null,
  feature_settings: group?.feature_settings ?? {},
});

export const trimmedGroup = (input: ClientGroupInput): ClientGroupInput => ({
  ...input,
  name: input.name.trim(),
  description: input.description.trim(),
  abbreviation: input.abbreviation.trim(),
});

export type GroupNameProblem = 'nameRequired' | 'nameTooLong';

export function groupNameProblem(name: string): GroupNameProblem | null {
  if (name.trim() === '') return 'nameRequired';
  return name.trim().length > MAX_GROUP_NAME_LENGTH ? 'nameTooLong' : null;
}

/** The server returns a nested group for a GET, and a flat id for a write. */
export function parseGroupAssignment(answer: unknown) {
  const { client_id, group, group_id } = jsonRecord(answer);
  return {
    clientId: textOrNull(client_id),
    groupId: textOrNull(group ? asRecord(group).id : group_id),
  };
}
