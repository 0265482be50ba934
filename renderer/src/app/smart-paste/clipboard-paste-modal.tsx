/*
 * Shows what the clipboard holds and what can be done with it, as a dialog fed by the paste store.
 * The modal turns the stored analysis into actions through `pasteActions`, draws a preview above
 * them and gives each action a button. Every button closes the dialog first and then runs its
 * action. Closing clears the analysis, which makes the modal render nothing.
 */
import { useTranslation } from 'react-i18next';
import { Badge, type BadgeVariant } from '@/components/ui/badge';
import { Dialog } from '@/components/ui/dialog';
import { useLookupStore } from '@/stores/lookup-store';
import type { ClipboardAnalysis, ClipboardContentType } from './analyze-clipboard';
import { type PasteAction, pasteActions } from './paste-actions';
import { useClipboardPasteStore } from './use-clipboard-paste';

const PREVIEW_LENGTH = 200;

/**
 * Typed as a full record, so a new content type fails to compile until it has a tone here.
 */
const TONES: Readonly<Record<ClipboardContentType, BadgeVariant>> = {
  email: 'info',
  multiple_emails: 'info',
  tabular: 'success',
  exercise_like: 'warning',
  text: 'default',
  empty: 'default',
};

export function ClipboardPasteModal() {
  const { t } = useTranslation();
  const { isModalOpen, analysis, closeModal } = useClipboardPasteStore();
  // Comes after the hooks, whose order must stay the same in each render.
  if (!analysis) return null;
  // Profiles are read once per render without a subscription: clients that load while the dialog
  // is open do not refresh the list by themselves.
  const actions = pasteActions(analysis, useLookupStore.getState().profiles.values());
  return (
    <Dialog open={isModalOpen} onClose={closeModal} title={t('smartPaste.title')}>
      <ContentTypeDisplay {...analysis} />
      <div className="-mx-2 mt-3">
        {actions.map((action) => (
          <ActionButton key={action.description} action={action} onDone={closeModal} />
        ))}
      </div>
    </Dialog>
  );
}

/**
 * The badge turns `multiple_emails` into MULTIPLE EMAILS; `replace` with a string swaps only the
 * first underscore, which is enough while no type has two. Content of 200 characters is shown
 * whole, and 201 are cut to 200 plus the dots.
 */
function ContentTypeDisplay({ type, content }: ClipboardAnalysis) {
  const { t } = useTranslation();
  return (
    <>
      <p className="flex items-center gap-2">
        <Badge variant={TONES[type]}>{type.replace('_', ' ').toUpperCase()}</Badge>
        {t(`smartPaste.kinds.${type}`)}
      </p>
      <pre className="selectable mt-2 max-h-32 overflow-auto whitespace-break-spaces wrap-anywhere rounded-control bg-surface-2 p-2 text-2xs">
        {content.slice(0, PREVIEW_LENGTH)}
        {content.length > PREVIEW_LENGTH && '...'}
      </pre>
    </>
  );
}

const ActionButton = ({ action, onDone }: { action: PasteAction; onDone: () => void }) => (
  <button
    type="button"
    disabled={!action.run}
    onClick={() => {
      // Clearing the analysis here does not harm the action, because `run` already holds its own
      // data.
      onDone();
      action.run?.();
    }}
    className="flex h-13 w-full flex-col justify-center rounded-control px-2 text-left -outline-offset-2 enabled:hover:bg-surface-2 disabled:opacity-50"
  >
    <span className="truncate font-medium">{action.label}</span>
    <span className="truncate text-2xs text-foreground-muted">{action.description}</span>
  </button>
);
