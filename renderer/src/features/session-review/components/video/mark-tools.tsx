/*
 * Shows one button for each kind of mark that is started here; a press passes that kind's empty
 * draft to onStart. The buttons are disabled while a draft exists, so a second one cannot replace
 * it, and aria-pressed tells which kind is being drafted.
 */
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import type { DraftState } from '../../lib/video-marks';

/**
 * The empty drafts lack timestampMs, which the overlay adds from the playhead.
 */
const TOOLS = [
  { icon: 'chat', empty: { type: 'comment', text: '' } },
  { icon: 'crosshair', empty: { type: 'visualCue', point: null } },
] as const;

interface MarkToolsProps {
  draft: DraftState | null;
  disabled: boolean;
  onStart: (empty: (typeof TOOLS)[number]['empty']) => void;
}

export function MarkTools({ draft, disabled, onStart }: MarkToolsProps) {
  const { t } = useTranslation();
  return (
    <div className="flex gap-2">
      {TOOLS.map(({ icon, empty }) => (
        <Button
          key={empty.type}
          type="button"
          variant="secondary"
          size="sm"
          aria-pressed={draft?.type === empty.type}
          disabled={disabled || draft !== null}
          onClick={() => onStart(empty)}
        >
          <UIcon name={icon} size={14} />
          {t(`clients.sessionDetail.review.add.${empty.type}`)}
        </Button>
      ))}
    </div>
  );
}
