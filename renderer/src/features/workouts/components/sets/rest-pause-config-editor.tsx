/*
 * Draws the mini-sets of one rest-pause set, either folded into a one-line button or open as a
 * small form. The caller decides which by `open`; one `useRestPauseDraft` above both views holds
 * what was typed. Edits go into that draft first and reach the set through `apply`, which runs on
 * submit and when the focus leaves a changed form. The folded view reads `stored` and `isDirty`,
 * while the form works on the draft alone.
 */
import { REST_PAUSE_LIMITS } from '@shared/training/rest-pause';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import {
  type RestPauseDraft,
  type RestPauseDraftOptions,
  useRestPauseDraft,
} from '../../hooks/use-rest-pause-draft';
import { EntryAction } from '../entry-action';
import { CellInput } from './cell-input';

interface RestPauseConfigEditorProps extends RestPauseDraftOptions {
  rowNumber: number;
  readOnly: boolean;
}

/** The mini-sets of a rest-pause set. They are applied together, as they make up its repetitions. */
export function RestPauseConfigEditor({
  rowNumber,
  readOnly,
  ...options
}: RestPauseConfigEditorProps) {
  // The hook takes these two as well, so they are read from `options` and stay in it.
  const { open, onOpen } = options;
  // Called above the choice of view: the view that is swapped out unmounts, and a draft kept
  // inside it would go with it.
  const draft = useRestPauseDraft(options);
  return open ? (
    <MiniSetsForm {...draft} rowNumber={rowNumber} readOnly={readOnly} />
  ) : (
    <MiniSetsSummary {...draft} readOnly={readOnly} onOpen={onOpen} />
  );
}

interface MiniSetsSummaryProps extends Pick<RestPauseDraft, 'stored' | 'isDirty'> {
  readOnly: boolean;
  onOpen: () => void;
}

function MiniSetsSummary({ stored, isDirty, readOnly, onOpen }: MiniSetsSummaryProps) {
  const { t } = useTranslation();
  // A mini-set without a target shows as "?": targets of 8, none and 6 with 20 seconds read "8 + ?
  // + 6 reps · 20 s between". With nothing stored there is no summary, and the button offers to
  // set the mini-sets up.
  const summary =
    stored &&
    t('workouts.restPause.summary', {
      targets: stored.targetReps.map((target) => target ?? '?').join(' + '),
      seconds: stored.restSeconds,
    });
  // An unapplied draft outranks the stored summary, which would otherwise pass for what was typed.
  return (
    <div className="col-[2/-1] -ml-2">
      <EntryAction icon="chevron-right" aria-expanded={false} disabled={readOnly} onClick={onOpen}>
        {isDirty
          ? t('workouts.restPause.notApplied')
          : (summary ?? t('workouts.restPause.configure'))}
      </EntryAction>
    </div>
  );
}

interface MiniSetsFormProps extends Omit<RestPauseDraft, 'stored'> {
  rowNumber: number;
  readOnly: boolean;
}

/**
 * Only the first `count` targets are drawn. Plus and minus send a new count and leave the texts
 * alone; typing in the third field replaces index 2 in a copy of the list.
 */
function MiniSetsForm({
  draft,
  isDirty,
  error,
  edit,
  apply,
  discard,
  rowNumber,
  readOnly,
}: MiniSetsFormProps) {
  const { t } = useTranslation();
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
        // Without this the browser would submit the form itself and reload the page.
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
        {t('common.apply')}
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
