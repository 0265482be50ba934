import type { UnsentChangeSummary } from '@shared/bridge/members/sync';
import type { ParseKeys } from 'i18next';
import { workoutTemplateTab } from '@/features/workouts/lib/workout-tabs';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { ipc } from '@/lib/ipc';
import { refusalKey } from '@/lib/refusal-reason';
import { openTab, shownTab, useLayoutStore } from '@/stores/layout-store';

export const unsentReasonKey = ({
  reasonCode,
  permissionReason,
}: Pick<UnsentChangeSummary, 'reasonCode' | 'permissionReason'>): ParseKeys =>
  refusalKey(reasonCode, permissionReason) ??
  (reasonCode.startsWith('http_5') ? 'sync.unsent.reasonServerFails' : 'sync.unsent.reasonUnknown');

/**
 * A template that the server no longer has can only be saved as a new one, and what others have changed
 * instead of letting it be deleted can only go or stay.
 */
export function unsentKind({ table, reasonCode, kind, operation }: UnsentChangeSummary) {
  const isMissingTemplate = table === 'workout_templates' && reasonCode === 'conflict_not_found';
  if (isMissingTemplate) return 'missingTemplate';
  return kind === 'conflict' && operation === 'delete' ? 'deletion' : kind;
}

/**
 * Moves the open editor of a missing template over to the copy that replaced it. From a popped-out
 * window it moves to the main one, as every other screen that is opened there.
 */
export function followTemplateCopy(rowId: string, copyId: string, label: string | null): void {
  const editorId = `workout-template-${rowId}`;
  const editor = shownTab(editorId);
  if (!editor) return;
  openTab(workoutTemplateTab({ id: copyId, name: label ?? editor.title }));
  // No save protocol here: its row is gone, and its last edit is in the copy.
  useLayoutStore.getState().closeTab(editorId);
}

export async function resendChange(change: UnsentChangeSummary) {
  if (unsentKind(change) === 'missingTemplate') await flushPendingEditorWrite(change.rowId);
  const result = await ipc.sync.resendUnsent(change.id);
  const copyId = result.success && result.data?.copyId;
  if (copyId) followTemplateCopy(change.rowId, copyId, change.label);
  return result;
}
