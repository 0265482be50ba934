import type { UnsentChangeSummary } from '@shared/bridge/members/sync';
import type { ParseKeys } from 'i18next';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { ipc } from '@/lib/ipc';
import { useLayoutStore } from '@/stores/layout-store';

const UNSENT_REASON_KEYS = new Map<string, ParseKeys>([
  ['permission_denied', 'errors.forbidden'],
  ['validation_error', 'errors.validation'],
  ['missing_required_field', 'errors.validation'],
  ['conflict_not_found', 'errors.notFound'],
  ['tenant_mismatch', 'sync.unsent.reasonCompany'],
  ['invalid_table', 'sync.unsent.reasonUnsupported'],
  ['table_not_configured', 'sync.unsent.reasonUnsupported'],
  ['unknown_operation', 'sync.unsent.reasonUnsupported'],
  ['idempotency_mismatch', 'sync.unsent.reasonUnclearChange'],
  ['parent_dropped', 'sync.unsent.reasonParentMissing'],
  ['health_consent_epoch_changed', 'sync.unsent.reasonSharingChanged'],
  ['network', 'errors.network'],
  ['network_error', 'errors.network'],
  ['timeout', 'errors.timeout'],
  ['rate_limited', 'errors.rateLimit'],
  ['server_error', 'errors.server'],
]);

export function unsentReasonKey({
  reasonCode,
  permissionReason,
}: Pick<UnsentChangeSummary, 'reasonCode' | 'permissionReason'>): ParseKeys {
  if (reasonCode === 'permission_denied' && permissionReason === 'consent_missing') {
    return 'sync.unsent.reasonConsentMissing';
  }
  const fallback = reasonCode.startsWith('conflict_')
    ? 'errors.conflict'
    : 'sync.unsent.reasonUnknown';
  return UNSENT_REASON_KEYS.get(reasonCode) ?? fallback;
}

/** A template that the server no longer has can only be saved as a new one. */
export function unsentKind({ table, reasonCode, kind }: UnsentChangeSummary) {
  const isMissingTemplate = table === 'workout_templates' && reasonCode === 'conflict_not_found';
  return isMissingTemplate ? 'missingTemplate' : kind;
}

/** Moves the open editor of a missing template over to the copy that replaced it. */
export function followTemplateCopy(rowId: string, copyId: string, label: string | null): void {
  const { tabs, closeTab, openTab } = useLayoutStore.getState();
  const editor = tabs[`workout-template-${rowId}`];
  if (!editor) return;
  // No save protocol here: its row is gone, and its last edit is in the copy.
  closeTab(editor.id);
  openTab({
    id: `workout-template-${copyId}`,
    type: 'workout-template',
    params: { templateId: copyId },
    title: label ?? editor.title,
  });
}

export async function resendChange(change: UnsentChangeSummary) {
  if (unsentKind(change) === 'missingTemplate') await flushPendingEditorWrite(change.rowId);
  const result = await ipc.sync.resendUnsent(change.id);
  const copyId = result.success && result.data?.copyId;
  if (copyId) followTemplateCopy(change.rowId, copyId, change.label);
  return result;
}
