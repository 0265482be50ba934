/*
 * Holds back an action while a panel has unsaved edits, and runs it once the user agrees to drop
 * them. The host gives `control` to the panel, passes its actions to `leave` and renders `dialog`.
 * With no panel mounted, an action runs at once.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '@/components/ui';
import type { DayOverrideDraftControl } from './use-override-editor';

/** For hosts of a `DayOverridePanel`: `leave` asks before an action drops the panel's draft. */
export function useDraftGuard() {
  const { t } = useTranslation();
  const control = useRef<DayOverrideDraftControl>(null);
  // Wrapped in an object, because React would call a bare function given to the setter as an
  // updater.
  const [waiting, setWaiting] = useState<{ action: () => void } | null>(null);

  function leave(action: () => void): void {
    // During a write the action is dropped, not queued.
    if (control.current?.isBusy()) return;
    if (control.current?.isDirty()) setWaiting({ action });
    else action();
  }
  const dialog = (
    <ConfirmDialog
      open={waiting !== null}
      title={t('workouts.overrides.discardTitle')}
      confirmLabel={t('common.discard')}
      variant="danger"
      onCancel={() => setWaiting(null)}
      onConfirm={() => {
        // A write may have begun since the dialog opened: `discard` then returns false and the
        // action doesn't run. If the panel is gone, there is nothing to lose and it does.
        if (control.current?.discard() ?? true) waiting?.action();
        setWaiting(null);
      }}
    />
  );
  return { control, leave, dialog };
}
