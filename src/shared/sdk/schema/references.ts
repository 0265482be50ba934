import {
  isTableName,
  type ServerTable,
  TABLES,
  type TableName,
  tableColumns,
  tableNames,
} from './tables';

/** Columns whose name shows which table they point to, whatever table they are in. */
const REFERENCED: Readonly<Record<string, ServerTable>> = {
  client_contract_id: 'client_contracts',
  group_id: 'client_groups',
  workout_plan_id: 'workout_plans',
  workout_id: 'workouts',
  workout_exercise_id: 'workout_exercises',
  workout_session_id: 'workout_sessions',
  workout_session_exercise_id: 'workout_session_exercises',
  exercise_id: 'exercises',
  equipment_id: 'equipment',
  equipment_variant_id: 'equipment_variants',
  brand_id: 'brands',
  nutrition_plan_id: 'nutrition_plans',
  supplement_plan_id: 'supplement_plans',
  habit_id: 'habits',
  phase_id: 'phases',
  goal_id: 'client_goals',
  metric_id: 'progress_metrics',
  survey_id: 'surveys',
  task_id: 'tasks',
  epic_id: 'epics',
  course_id: 'kb_courses',
  module_id: 'kb_modules',
  lesson_id: 'kb_lessons',
  conversation_id: 'chat_conversations',
  message_id: 'chat_messages',
};

export interface ParentLink {
  readonly column: string;
  readonly table: string;
}

/** The columns of a table that hold keys of rows which must exist first. */
export function parentLinksFor(table: string): readonly ParentLink[] {
  const definition = isTableName(table) ? TABLES[table] : undefined;
  const named = (tableColumns.get(table) ?? []).flatMap(({ name }) => {
    const parent = definition?.references?.[name] ?? REFERENCED[name];
    return parent ? [{ column: name, table: parent }] : [];
  });
  const { parent } = definition?.scope ?? {};
  if (!parent || named.some(({ column }) => column === parent[0])) return named;
  return [...named, { column: parent[0], table: parent[1] }];
}

/** The members of a table's rows that hold rows of another one. */
export const embedsOf = (table: string) => (isTableName(table) && TABLES[table].embeds) || {};

const CARRIERS: ReadonlyMap<string, TableName> = new Map(
  tableNames.flatMap((parent) =>
    Object.values(embedsOf(parent)).map(([child]) => [child, parent] as const),
  ),
);

/** The table to pull for a table's rows: the one whose rows carry them if it has no pull itself. */
export function feedOf(table: string): string {
  const carrier = CARRIERS.get(table);
  return carrier && isTableName(table) && TABLES[table].fullMirror === false ? carrier : table;
}

/** What rows of a table are only a part of: whoever deletes or hides that takes them away as well. */
export function wholeOf(table: string): ParentLink | undefined {
  const { partOf, scope } = isTableName(table) ? TABLES[table] : {};
  const column = partOf ?? (scope?.client ? undefined : scope?.parent?.[0]);
  return parentLinksFor(table).find((link) => link.column === column);
}

/** The tables whose rows are parts of a table's rows. */
export const partsOf = (table: string): readonly TableName[] =>
  tableNames.filter((part) => wholeOf(part)?.table === table);

/** A table, its parts and theirs. */
export const withParts = (table: string): readonly string[] => [
  table,
  ...partsOf(table).flatMap(withParts),
];

/** The columns of a table that name a client or a parent row, those for the client first. */
export function linkColumnsOf(table: TableName): readonly string[] {
  const { client, contract } = TABLES[table].scope ?? {};
  const people = (tableColumns.get(table) ?? [])
    .map(({ name }) => name)
    .filter((name) => name === 'user_id' || name === 'client_id');
  const parents = parentLinksFor(table).map(({ column }) => column);
  return [...new Set([client, ...people, contract, ...parents])].filter((c) => c !== undefined);
}
