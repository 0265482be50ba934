import type { TableName } from '../sdk/schema/tables';

export const libraryKinds = [
  'workout',
  'nutrition',
  'supplement',
  'habit',
  'phase',
  'survey',
  'task',
  'contract',
] as const;
export type LibraryKind = (typeof libraryKinds)[number];

/** Where a kind's templates are mirrored. Contract templates live on the server only. */
export const libraryTables: { readonly [Kind in LibraryKind]?: TableName } = {
  workout: 'workout_templates',
  nutrition: 'nutrition_templates',
  supplement: 'supplement_templates',
  habit: 'company_habit_templates',
  phase: 'phases',
  survey: 'surveys',
  task: 'task_templates',
};

export const FOLDER_OPS = [
  'create_folder',
  'rename_folder',
  'move_folder',
  'copy_folder',
  'delete_folder',
  'move_template',
  'copy_template',
] as const;
export type FolderOp = (typeof FOLDER_OPS)[number];

export interface LibraryFolder {
  readonly id: string;
  readonly name: string;
  /** Empty at the top level. */
  readonly parent_id: string;
}

export interface LibraryFolders {
  readonly folders: readonly LibraryFolder[];
  /** Folder ids by template id. A template without a known folder is at the top level. */
  readonly placements: Readonly<Record<string, string>>;
  readonly revision: number;
  /** What a copy created, by table. */
  readonly rows?: Readonly<Record<string, readonly unknown[]>>;
}

export interface FolderOperation {
  readonly action: FolderOp;
  /** The folder or template acted on. */
  readonly id: string;
  /** The revision of the tree on which the user began. */
  readonly revision: number;
  /** The target folder; empty for the top level. */
  readonly parent_id?: string | undefined;
  /** A new one for every attempt. */
  readonly operation_id: string;
  readonly name?: string | undefined;
}

export type TemplateLibraryMetadataQuery =
  { readonly kind: 'nutrition' } | { readonly kind: 'supplement'; readonly ids: readonly string[] };

export interface TemplateLibraryMetadata {
  /** Of the nutrition templates. */
  readonly categories: readonly string[];
  /** By supplement template. One without items has no entry. */
  readonly itemCounts: Readonly<Record<string, number>>;
}
