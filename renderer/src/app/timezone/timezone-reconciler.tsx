/*
 * Compares the machine's zone with the signed-in user's profile on mounting, when the profile's
 * zone arrives or changes, and when the window gains focus. `decideTimezoneAction` judges; the
 * code here carries out its answer. An empty profile zone is filled in silently, a differing one
 * opens a dialog that either writes the machine's zone or remembers the refusal.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { dlog } from '@/lib/data-logger';
import { showErrorToast } from '@/lib/feedback';
import {
  clearTimezoneDismissal,
  dismissedTimezone,
  dismissTimezone,
} from '@/lib/timezone-dismissal';
import { detectMachineTimezone } from '@/lib/timezones';
import { writeOwnTimezone } from '@/lib/write-own-timezone';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';
import { decideTimezoneAction, type TimezoneMismatch } from './timezone-action';

const TAG = '[timezone]';

/** Keeps the profile's time zone in line with the machine's, and asks before it replaces one. */
export function TimezoneReconciler() {
  const userId = useAuthStore((state) => state.userId);
  // The key gives another account a fresh ref and state, so a question put to one user doesn't
  // count as asked for the next.
  return userId && <Reconciler key={userId} userId={userId} />;
}

function adopt(timezone: string): void {
  dlog.info(TAG, 'profile zone empty — adopting machine zone', timezone);
  // Only logged, as the user was asked nothing. While the profile's zone is empty, the next focus
  // decides on `adopt` again.
  writeOwnTimezone(timezone).catch((error: unknown) =>
    dlog.warn(TAG, 'silent adopt failed; will retry on next trigger', String(error)),
  );
}

function Reconciler({ userId }: { userId: string }) {
  const profileLoaded = useLookupStore((state) => state.profiles.has(userId));
  const profileTimezone = useLookupStore((state) => state.profiles.get(userId)?.timezone);
  // A ref, so that the focus listener reads the current value without being attached anew.
  const hasPrompted = useRef(false);
  const [mismatch, setMismatch] = useState<TimezoneMismatch>();

  useEffect(() => {
    const reconcile = () => {
      const action = decideTimezoneAction({
        machineTimezone: detectMachineTimezone(),
        profileTimezone,
        profileLoaded,
        promptedThisSession: hasPrompted.current,
        dismissedForZone: dismissedTimezone(),
      });
      if (action.kind === 'adopt') adopt(action.timezone);
      if (action.kind !== 'prompt') return;
      // From here on a focus no longer leads to a prompt, even while the dialog is still open.
      hasPrompted.current = true;
      setMismatch(action);
    };
    reconcile();
    // That is when a travelling laptop comes back in another zone.
    window.addEventListener('focus', reconcile);
    return () => window.removeEventListener('focus', reconcile);
  }, [profileLoaded, profileTimezone]);

  return mismatch && <MismatchPrompt {...mismatch} onClose={() => setMismatch(undefined)} />;
}

function MismatchPrompt({
  machineTimezone,
  profileTimezone,
  onClose,
}: TimezoneMismatch & { onClose: () => void }) {
  const { t } = useTranslation();
  const [isWriting, setWriting] = useState(false);
  const update = () => {
    setWriting(true);
    // Suppose the user refused Tokyo earlier and now accepts Helsinki: without this, a later stay
    // in Tokyo would pass without a question.
    clearTimezoneDismissal();
    // Closes after a failure too, with a toast; `hasPrompted` then holds back the question until
    // the next mount.
    writeOwnTimezone(machineTimezone).catch(showErrorToast).finally(onClose);
  };
  const keep = () => {
    dismissTimezone(machineTimezone);
    onClose();
  };
  return (
    <ConfirmDialog
      open
      variant="primary"
      title={t('settings.timezone.mismatchTitle')}
      message={t('settings.timezone.mismatchBody', {
        deviceTz: machineTimezone,
        profileTz: profileTimezone,
      })}
      confirmLabel={t('settings.timezone.mismatchUpdate')}
      cancelLabel={t('settings.timezone.mismatchKeep')}
      loading={isWriting}
      onConfirm={update}
      onCancel={keep}
    />
  );
}
