import { type RestPauseConfig, readRestPauseConfig } from '@shared/training/rest-pause';
import type { SetPrescription } from '@shared/training/set-prescription';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { wordsSince } from '@/lib/editors/words-in';
import {
  type RawConfig,
  type RestPauseError,
  rawSignature,
  readRawConfig,
  toRawConfig,
} from '../lib/rest-pause-draft';
import type { SetDraftRecoveryScope } from './use-raw-field-recovery';

export interface RestPauseDraftOptions {
  set: SetPrescription;
  open: boolean;
  draftRecovery: SetDraftRecoveryScope | undefined;
  onOpen: () => void;
  onClose: () => void;
  /** False when the table refuses, because its rows or its source have changed. */
  onApply: (config: RestPauseConfig) => boolean;
}

/** What is being typed as a row's mini-sets, until the row takes it as a whole. */
export function useRestPauseDraft({
  set,
  open,
  draftRecovery,
  onOpen,
  onClose,
  onApply,
}: RestPauseDraftOptions) {
  const { t } = useTranslation();
  const stored = readRestPauseConfig(set);
  const [typed, setTyped] = useState<RawConfig | null>(null);
  const [error, setError] = useState<RestPauseError | null>(null);
  const draft = typed ?? toRawConfig(stored);
  const isDirty = rawSignature(draft) !== rawSignature(toRawConfig(stored));
  // Once the row holds what was typed, the editor follows the row again.
  if (typed && !open && !isDirty) setTyped(null);

  function refuse(reason: RestPauseError): RestPauseError {
    setError(reason);
    // Opening takes note of the rows as they are now, so a second attempt is a confirmed one.
    onOpen();
    return reason;
  }

  /** Returns why the row didn't take the draft, or null. */
  function apply(): RestPauseError | null {
    const config = readRawConfig(draft);
    if (typeof config === 'string') return refuse(config);
    // The default of a set without mini-sets is no choice, and would clear the set's own target.
    const isUnchanged = !isDirty || JSON.stringify(config) === JSON.stringify(stored);
    if (!isUnchanged && !onApply(config)) return refuse('sourceChanged');
    setError(null);
    setTyped(toRawConfig(config));
    onClose();
    return null;
  }

  function discard(): boolean {
    if (draftRecovery && !draftRecovery.isCurrent()) return false;
    setTyped(null);
    setError(null);
    onClose();
    return true;
  }

  useWindowCloseSave(
    () => draftRecovery !== undefined && isDirty,
    async () => {
      const failure = apply();
      if (failure) throw new Error(t(`workouts.restPause.${failure}`));
    },
    { getDraft: () => wordsSince(toRawConfig(stored), draft), discard },
  );

  return {
    stored,
    draft,
    isDirty,
    error,
    edit: (change: Partial<RawConfig>) => setTyped({ ...draft, ...change }),
    apply,
    discard,
  };
}

export type RestPauseDraft = ReturnType<typeof useRestPauseDraft>;
