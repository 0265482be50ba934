/*
 * Reads or changes the folder tree of a template library on the server and brings the local mirror
 * in line with it. Operations that depend on the templates first flush the waiting edits. After
 * the server's response its rows are applied, copied task templates are adjusted, and a change is
 * broadcast. The rows must be applied before the adjustment, which looks the copies up in the
 * mirror.
 */
import { isRecord } from '@shared/core/guards';
import {
  type FolderOp,
  type FolderOperation,
  type LibraryFolders,
  type LibraryKind,
  libraryTables,
} from '@shared/library/template-folders';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { isTableName, type TableName } from '@shared/sdk/schema/tables';
import { broadcast } from '../broadcast';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { sdkStorage } from '../persistence/sdk-storage';
import { fetchRecord } from '../sdk/call-endpoint';
import { withConflictReason } from '../sdk/conflict-reason';
import { ContractsApiError } from '../sdk/contracts-api-error';
import type { CapturedIdentity } from '../sdk/identity-guard';
import { mainSdkService } from '../sdk/main-sdk-service';
import { applySyncRowsOrPull, flushFirst } from '../sync/server-commands';

/** The server must know the templates that these move or copy, as the user last edited them. */
const NEEDS_TEMPLATES: readonly FolderOp[] = ['move_template', 'copy_template', 'copy_folder'];

/**
 * Supplement templates keep their items in a second table, whose waiting edits must be flushed
 * too. A kind without a table yields an empty list.
 */
function tablesOf(kind: LibraryKind): TableName[] {
  const table = libraryTables[kind];
  if (!table) return [];
  return kind === 'supplement' ? [table, 'supplement_template_items'] : [table];
}

/** The server copies each column, so that a copy would make tasks with its original's name. */
async function nameCopiedTasks(copies: readonly unknown[]): Promise<void> {
  const repository = mainSdkService.getOfflineRepo('task_templates');
  const ids = copies.flatMap((copy) => (isRecord(copy) ? String(copy.id) : []));
  for (const { id, name, title_template } of mirrorReader.byIds('task_templates', ids).values()) {
    // True when some template's name equals the copy's title. A copy named "Call 2" with the title
    // "Call" gets the title "Call 2" if a template "Call" exists; a title that matches no name is
    // kept.
    const isNamedAlike =
      mirrorReader.count('task_templates', { where: { name: title_template } }) > 0;
    await repository.update(id, {
      usage_count: 0,
      ...(isNamedAlike && { title_template: name }),
    });
  }
}

/** Reads the folder tree of one library, or applies an operation to it and returns the new tree. */
export async function requestLibraryFolders(
  account: CapturedIdentity,
  kind: LibraryKind,
  actor: string,
  operation?: FolderOperation,
): Promise<LibraryFolders> {
  // Stands before the flush and the request, so a page that still acts for the previous account
  // changes nothing.
  if (actor !== account.userId) throw new Error('Identity changed');
  if (operation && NEEDS_TEMPLATES.includes(operation.action)) {
    const stillSyncing = new ContractsApiError('Template changes are still waiting to sync', 409);
    await flushFirst(tablesOf(kind), stillSyncing);
  }
  const endpoint = operation
    ? ApiEndpoints.staffChangeTemplateLibraryFolders
    : ApiEndpoints.staffGetTemplateLibraryFolders;
  const request = { params: { kind }, headers: { 'X-Library-Actor': actor }, body: operation };
  const tree = await withConflictReason(
    fetchRecord<LibraryFolders>(endpoint, request, ['folders', 'placements']),
  );
  // The mirror may belong to another account by the time the response arrives. The rows then stay
  // out of it, but the tree is still returned.
  if (isRecord(tree.rows) && sdkStorage.getMirrorOwner() === actor) {
    await applySyncRowsOrPull({ sync_rows: tree.rows }, Object.keys(tree.rows).filter(isTableName));
    await nameCopiedTasks(tree.rows.task_templates ?? []);
  }
  if (operation) {
    broadcast('onTemplateFoldersChanged', { actor, company: account.companyId ?? '', kind });
  }
  return tree;
}
