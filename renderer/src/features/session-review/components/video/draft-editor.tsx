/*
 * Renders the form for the one mark being drafted: a comment gets a text field, any other draft a
 * hint that changes once its point is set. It keeps no copy of the draft; each keystroke hands a
 * whole new draft to onChange, and the parent passes it back down as a prop. Submitting calls
 * onSave, and the save button stays disabled until isDraftReady accepts the draft.
 */
import { useTranslation } from 'react-i18next';
import { Button, Input } from '@/components/ui';
import { useOpenerFocus } from '@/hooks/use-editor-focus';
import { type DraftState, formatTimecode, isDraftReady } from '../../lib/video-marks';

interface DraftEditorProps {
  draft: DraftState;
  onChange: (draft: DraftState) => void;
  onSave: () => void;
  onCancel: () => void;
}

export function DraftEditor({ draft, onChange, onSave, onCancel }: DraftEditorProps) {
  const { t } = useTranslation();
  useOpenerFocus();
  const placeholder = t('clients.sessionDetail.review.commentPlaceholder');
  return (
    <form
      className="space-y-2"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page. Enter in the
        // text field arrives here too, unless the disabled save button blocks it.
        event.preventDefault();
        onSave();
      }}
    >
      {draft.type === 'comment' ? (
        <Input
          autoFocus
          value={draft.text}
          aria-label={placeholder}
          placeholder={placeholder}
          onChange={({ target }) => onChange({ ...draft, text: target.value })}
        />
      ) : (
        <p className="flex min-h-8 items-center text-foreground-muted">
          {t(`clients.sessionDetail.review.${draft.point ? 'cuePlacedHint' : 'placeCueHint'}`)}
        </p>
      )}
      <div className="flex items-center gap-2">
        <span className="figures flex-1 text-2xs text-foreground-muted">
          {formatTimecode(draft.timestampMs)}
        </span>
        <Button type="button" variant="ghost" size="sm" onClick={onCancel}>
          {t('common.cancel')}
        </Button>
        <Button type="submit" size="sm" disabled={!isDraftReady(draft)}>
          {t('common.save')}
        </Button>
      </div>
    </form>
  );
}
