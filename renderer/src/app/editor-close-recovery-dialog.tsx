/*
 * Shows the pending close request, if there is one, as an alert dialog with the titles of the
 * unsaved drafts. The user's answer goes back through the request's finish function, while the
 * local step only steers the labels, the messages and which buttons work.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { Dialog } from '@/components/ui/dialog';
import { type CloseRecoveryRequest, useEditorCloseRecovery } from '@/lib/editors/close-recovery';

/** Holds the drafts that could not be saved until the user decides about them. */
export function EditorCloseRecoveryDialog() {
  const request = useEditorCloseRecovery((state) => state.request);
  return request && <OpenRequest request={request} />;
}

type Step = 'asking' | 'copying' | 'copied' | 'copyFailed' | 'draftChanged';

/**
 * Cancelling or dismissing calls finish(false). Discarding calls finish(true), whose falsy result
 * means that a draft was kept because it had changed; the dialog then stays open and says so.
 */
function OpenRequest({
  request: { items, canDiscard, finish },
}: {
  request: CloseRecoveryRequest;
}) {
  const { t } = useTranslation();
  const [step, setStep] = useState<Step>('asking');
  // While the clipboard is being written, every button and the dismissal are blocked, so that the
  // request cannot be finished under a running copy.
  const isCopying = step === 'copying';

  async function copy() {
    setStep('copying');
    try {
      // Two drafts become "Anna", its text, an empty line, "Ben" and his text.
      const drafts = items.map(({ title, text }) => `${title}\n${text}`);
      await navigator.clipboard.writeText(drafts.join('\n\n'));
      setStep('copied');
    } catch {
      // A refused clipboard leaves the dialog open with a message, and copying can be tried again.
      setStep('copyFailed');
    }
  }

  return (
    <Dialog
      open
      role="alertdialog"
      title={t('common.unsavedDraftTitle')}
      description={t('common.unsavedDraftDescription')}
      hideClose
      dismissable={!isCopying}
      onClose={() => finish(false)}
      footer={
        <>
          <Button variant="ghost" size="sm" disabled={isCopying} onClick={() => finish(false)}>
            {t('common.cancel')}
          </Button>
          <Button
            variant="secondary"
            size="sm"
            loading={isCopying}
            disabled={!items.some(({ text }) => text)}
            onClick={copy}
          >
            {t(step === 'copied' ? 'common.unsavedDraftCopied' : 'common.unsavedDraftCopy')}
          </Button>
          <Button
            variant="danger"
            size="sm"
            disabled={isCopying || !canDiscard}
            onClick={() => finish(true) || setStep('draftChanged')}
          >
            {t('common.unsavedDraftDiscardClose')}
          </Button>
        </>
      }
    >
      <ul>
        {items.map(({ title }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the list is fixed, and titles repeat
          <li key={index} className="truncate py-1 font-medium">
            {title}
          </li>
        ))}
      </ul>
      <p role="alert" className="text-danger-ink">
        {step === 'copyFailed' && t('common.unsavedDraftCopyFailed')}
        {step === 'draftChanged' && t('common.unsavedDraftChanged')}
      </p>
    </Dialog>
  );
}
