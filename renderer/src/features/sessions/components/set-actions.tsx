import { useTranslation } from 'react-i18next';
import type { SessionSet } from '../hooks/use-session-set';
import { reopenUpdate } from '../lib/set-fields';
import { SetFlagChip } from './set-flag-chip';
import { SetTypeChips } from './set-type-chips';

/** What opens below a set. */
export type SetDetail = 'note' | 'player';

interface SetActionsProps {
  sessionSet: Pick<SessionSet, 'set' | 'isOpen' | 'canReopen' | 'change' | 'log'>;
  isActivity: boolean;
  isFinished: boolean;
  onRemove: () => void;
  onOpen: (detail: SetDetail) => void;
  /** Null while the recorder is open for some set. */
  onRecord: (() => void) | null;
}

/** The line of chips below the fields of a set. */
export function SetActions({
  sessionSet: { set, isOpen, canReopen, change, log },
  isActivity,
  isFinished,
  onRemove,
  onOpen,
  onRecord,
}: SetActionsProps) {
  const { t } = useTranslation();
  return (
    <div className="-mx-2 flex flex-wrap items-center gap-1">
      {!isActivity && <SetTypeChips set={set} change={change} />}
      {!isFinished && isOpen && (
        // Not where a set is reopened: a slow double click there would remove it.
        <SetFlagChip icon="trash" label={t('common.remove')} onClick={onRemove} />
      )}
      <span className="flex-1" />
      {isFinished && isOpen && (
        // A set that was forgotten during the session.
        <SetFlagChip icon="checkmark" label={t('workouts.session.logSet')} onClick={log} />
      )}
      {canReopen && (
        <SetFlagChip
          icon="undo"
          label={t('workouts.session.reopen')}
          onClick={({ currentTarget }) => {
            // What was logged wrongly is typed next.
            currentTarget.closest('li')?.querySelector('input')?.focus();
            change(reopenUpdate);
          }}
        />
      )}
      <SetFlagChip icon="note" label={t('common.note')} onClick={() => onOpen('note')} />
      {set.videoMediaId ? (
        <SetFlagChip
          icon="play"
          label={t('workouts.session.playVideo')}
          onClick={() => onOpen('player')}
        />
      ) : (
        <SetFlagChip
          icon="video-camera"
          label={t('workouts.session.addVideo')}
          disabled={!onRecord}
          onClick={() => onRecord?.()}
        />
      )}
    </div>
  );
}
