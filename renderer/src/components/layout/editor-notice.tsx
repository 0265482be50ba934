/*
 * Turns the three failure flags of an editor into one alert with the buttons that fit, or into
 * nothing when none is set. A missing parent decides the text ahead of both errors and takes the
 * retry away, while discarding is offered whenever a save has failed, even then.
 */
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { friendlyError } from '@/lib/friendly-error';

interface AutosavingEditor {
  readonly parentMissing: boolean;
  readonly saveError: unknown;
  readonly error: unknown;
  flush(): Promise<unknown>;
  refetch(): unknown;
  /**
   * Handed to the button as a bare function, so it can't rely on `this`.
   */
  discard(): unknown;
}

/** Says why the editor can't be trusted or saved at present. Ordinary saving shows in the tab's dot. */
export function EditorNotice({ editor }: { editor: AutosavingEditor }) {
  const { t } = useTranslation();
  const { parentMissing, saveError, error } = editor;
  if (!parentMissing && !saveError && !error) return null;
  // A failed save goes before a failed refresh. `retry` below chooses by the same test, so the
  // button repeats what the text names: it flushes after a save error and refetches otherwise.
  const failure = saveError
    ? `${t('editorNotice.saveFailed')} ${friendlyError(saveError)}`
    : `${t('editorNotice.refreshFailed')} ${friendlyError(error)}`;
  // A further failure shows here again.
  const retry = () => (saveError ? editor.flush().catch(() => {}) : editor.refetch());
  return (
    <div
      role="alert"
      className="flex min-h-9 shrink-0 items-center gap-2 border-hairline border-b px-6"
    >
      <UIcon name="alert-triangle" className="text-warning-ink" />
      <p className="flex-1">{parentMissing ? t('editorNotice.deleted') : failure}</p>
      {Boolean(saveError) && (
        <Button variant="ghost" size="sm" onClick={editor.discard}>
          {t('editorNotice.discard')}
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
