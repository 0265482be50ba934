/*
 * Shows a warning when the edited template or plan is gone, a save has failed or a refresh has
 * failed, and nothing otherwise. The first of these that applies is the one told. Retry follows
 * the same order, so with both errors present it saves again and doesn't refetch.
 */
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { friendlyError } from '@/lib/friendly-error';
import type {
  PlanStructureEditor,
  TemplateStructureEditor,
} from '../../hooks/use-structure-editor';

/** Says why the editor can't be trusted or saved at present. Ordinary saving shows in the tab's dot. */
export function EditorNotice({
  editor,
}: {
  editor: TemplateStructureEditor | PlanStructureEditor;
}) {
  const { t } = useTranslation();
  const { parentMissing, saveError, error } = editor;
  if (!parentMissing && !saveError && !error) return null;
  const failure = saveError
    ? `${t('workouts.editor.saveFailed')} ${friendlyError(saveError)}`
    : `${t('workouts.editor.refreshFailed')} ${friendlyError(error)}`;
  // A further failure shows here again.
  const retry = () => (saveError ? editor.flush().catch(() => {}) : editor.refetch());
  // No retry is offered once the parent is gone, but edits whose save has failed can still be
  // discarded then.
  return (
    <div
      role="alert"
      className="flex min-h-9 shrink-0 items-center gap-2 border-hairline border-b px-6"
    >
      <UIcon name="alert-triangle" className="text-warning-ink" />
      <p className="flex-1">{parentMissing ? t('workouts.editor.deleted') : failure}</p>
      {Boolean(saveError) && (
        <Button variant="ghost" size="sm" onClick={editor.discard}>
          {t('workouts.editor.discard')}
        </Button>
      )}
      {!parentMissing && (
        <Button variant="secondary" size="sm" onClick={retry}>
          {t('common.retry')}
        </Button>
      )}
    </div>
  );
}
