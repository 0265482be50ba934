import {
  REST_PAUSE_LIMITS,
  type RestPauseConfig,
  readRestPauseConfig,
} from '@shared/training/rest-pause';
import type { SetPrescription } from '@shared/training/set-prescription';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import type { SetDraftRecoveryScope } from '../../hooks/use-raw-field-recovery';
import {
  type RawConfig,
  type RestPauseError,
  rawSignature,
  readRawConfig,
  toRawConfig,
} from '../../lib/rest-pause-draft';
import { EntryAction } from '../entry-action';
import { CellInput } from './cell-input';

interface RestPauseConfigEditorProps {
  set: SetPrescription;
  rowNumber: number;
  readOnly: boolean;
  open: boolean;
  draftRecovery: SetDraftRecoveryScope | undefined;
  onOpen: () => void;
  onClose: () => void;
  /** False when the table refuses, because its rows or its source have changed. */
  onApply: (config: RestPauseConfig) => boolean;
}

/** The mini-sets of a rest-pause set. They are applied together, as they make up its repetitions. */
export function RestPauseConfigEditor({
  set,
  rowNumber,
  readOnly,
  open,
  draftRecovery,
  onOpen,
  onClose,
  onApply,
}: RestPauseConfigEditorProps) {
  const { t } = useTranslation();
  const stored = readRestPauseConfig(set);
  const [typed, setTyped] = useState<RawConfig | null>(null);
  const [error, setError] = useState<RestPauseError | null>(null);
  const draft = typed ?? toRawConfig(stored);
  const isDirty = rawSignature(draft) !== rawSignature(toRawConfig(stored));
  const edit = (change: Partial<RawConfig>) => setTyped({ ...draft, ...change });
  // Once the row holds what was typed, the editor follows the row again.
  if (typed && !open && !isDirty) setTyped(null);

  function apply(): RestPauseError | null {
    const config = readRawConfig(draft);
    const isStored = JSON.stringify(config) === JSON.stringify(stored);
    const failure =
      typeof config === 'string' ? config : isStored || onApply(config) ? null : 'sourceChanged';
    setError(failure);
    if (failure) {
      // Opening takes note of the rows as they are now, so a second attempt is a confirmed one.
      onOpen();
    } else if (typeof config !== 'string') {
      setTyped(toRawConfig(config));
      onClose();
    }
    return failure;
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
    {
      getDraft: () => JSON.stringify({ kind: 'workout-rest-pause', rowNumber, ...draft }, null, 2),
      discard,
    },
  );

  if (!open) {
    const summary =
      stored &&
      t('workouts.restPause.summary', {
        targets: stored.targetReps.map((target) => target ?? '?').join(' + '),
        seconds: stored.restSeconds,
      });
    return (
      <div className="col-[2/-1] -ml-2">
        <EntryAction
          icon="chevron-right"
          aria-expanded={false}
          disabled={readOnly}
          onClick={onOpen}
        >
          {isDirty
            ? t('workouts.restPause.notApplied')
            : (summary ?? t('workouts.restPause.configure'))}
        </EntryAction>
      </div>
    );
  }

  return (
    <form
      aria-label={t('workouts.restPause.title', { number: rowNumber })}
      onKeyDown={(event) => event.stopPropagation()}
      // A click between its fields keeps the focus inside.
      tabIndex={-1}
      // Moving on keeps what was typed, as in every other cell: another day unmounts this form.
      onBlur={({ currentTarget: form, relatedTarget }) => {
        // Switching to another window leaves the active element as it is.
        if (isDirty && !form.contains(relatedTarget ?? document.activeElement)) apply();
      }}
      onSubmit={(event) => {
        event.preventDefault();
        apply();
      }}
      className="col-[2/-1] flex flex-wrap items-center gap-2 py-1 text-2xs text-foreground-muted outline-none"
    >
      {t('workouts.restPause.miniSets')}
      {draft.targets.slice(0, draft.count).map((target, index) => (
        <CellInput
          // biome-ignore lint/suspicious/noArrayIndexKey: a mini-set has no identity but its position
          key={index}
          aria-label={t('workouts.restPause.target', { number: index + 1 })}
          readOnly={readOnly}
          value={target}
          onText={(text) => edit({ targets: draft.targets.with(index, text) })}
          className="w-12"
        />
      ))}
      <span className="flex">
        <GlyphButton
          icon="minus"
          label={t('workouts.restPause.fewer')}
          disabled={draft.count <= REST_PAUSE_LIMITS.minMiniSets}
          onClick={() => edit({ count: draft.count - 1 })}
        />
        <GlyphButton
          icon="plus"
          label={t('workouts.restPause.more')}
          disabled={draft.count >= REST_PAUSE_LIMITS.maxMiniSets}
          onClick={() => edit({ count: draft.count + 1 })}
        />
      </span>
      {t('workouts.restPause.rest')}
      <CellInput
        aria-label={t('workouts.restPause.rest')}
        readOnly={readOnly}
        value={draft.seconds}
        onText={(seconds) => edit({ seconds })}
        className="w-12"
      />
      <Button type="submit" variant="secondary" size="sm" className="h-6">
        {t('workouts.restPause.apply')}
      </Button>
      <Button type="button" variant="ghost" size="sm" className="h-6" onClick={discard}>
        {t('common.cancel')}
      </Button>
      {error && (
        <p role="alert" className="basis-full text-danger-ink">
          {t(`workouts.restPause.${error}`)}
        </p>
      )}
    </form>
  );
}
