import type { StudioEntry, StudioSource } from '@shared/programs/studio-source';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Dialog } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { ToggleChip } from '@/components/ui/rrule/toggle-chip';
import { Segments } from '@/components/ui/segments';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { StudioFieldValidity, useFieldValidity } from '../hooks/use-field-validity';
import {
  applyStudioEntryEdit,
  isExceptionOf,
  makesExceptions,
  resetStudioManualException,
  STUDIO_EDIT_SCOPES,
  type StudioEditScope,
  type StudioPlace,
  studioEntryOccurrences,
} from '../lib/studio-entry-edit';
import { occurrencesBySession } from '../lib/studio-structure';
import { EntryFields } from './entry-fields';
import { EntryPicker } from './entry-picker';

interface EntryDialogProps {
  source: StudioSource;
  place: StudioPlace;
  entry: StudioEntry;
  companyContext: boolean;
  onChange: (source: StudioSource) => void;
  onClose: () => void;
}

/** Holds the edit of one entry until it is applied to the chosen weeks as one step. */
export function EntryDialog({
  source,
  place,
  entry,
  companyContext,
  onChange,
  onClose,
}: EntryDialogProps) {
  const { t } = useTranslation();
  const [edited, setEdited] = useState(entry);
  const [scope, setScope] = useState<StudioEditScope>('pattern');
  const [selected, setSelected] = useState([place.week]);
  const [resets, setResets] = useState(false);
  const [isSwapping, setSwapping] = useState(false);
  const { isValid, report } = useFieldValidity();
  const weeks = useMemo(
    () => occurrencesBySession(source.blocks).get(place.session_id) ?? [],
    [source, place.session_id],
  );
  const onLine = useMemo(() => studioEntryOccurrences(source, entry.track_id), [source, entry]);
  const isException = makesExceptions(scope);
  // Other scopes would carry over only the new exercise's name.
  const isSwapped =
    edited.exercise_id !== entry.exercise_id || edited.activity_type !== entry.activity_type;
  const canApply =
    isValid &&
    (edited !== entry || (resets && !isException)) &&
    (scope !== 'selected' || selected.length > 0);

  function finish(next: StudioSource): void {
    onChange(next);
    onClose();
  }
  const apply = () =>
    finish(
      applyStudioEntryEdit(source, edited, {
        ...place,
        scope,
        selected_weeks: selected,
        reset_exceptions: resets,
      }),
    );
  useWindowCloseSave(
    () => canApply,
    async () => apply(),
  );

  return (
    <Dialog
      open
      size="wide"
      dismissable={edited === entry}
      title={`${entry.label} · ${t('programStudio.week', { number: place.week })}`}
      onClose={onClose}
      footer={
        <>
          <Button variant="ghost" onClick={onClose}>
            {t('common.cancel')}
          </Button>
          <Button disabled={!canApply} onClick={apply}>
            {t('programStudio.apply')}
          </Button>
        </>
      }
    >
      <div className="flex flex-col gap-3">
        <div className="flex">
          <Segments
            aria-label={t('programStudio.editScope')}
            disabled={isSwapped}
            value={scope}
            onChange={setScope}
            options={STUDIO_EDIT_SCOPES.map((value) => ({
              value,
              label: t(`programStudio.scope.${value}`),
            }))}
          />
        </div>
        <p className="text-2xs text-foreground-muted">
          {t(`programStudio.scopeHelp.${scope}`, {
            weeks: weeks.map(({ number }) => number).join(', '),
            total: onLine,
          })}
        </p>
        {scope === 'selected' && (
          <div className="flex flex-wrap gap-1">
            {weeks.map(({ number }) => (
              <ToggleChip
                key={number}
                aria-label={t('programStudio.week', { number })}
                selected={selected.includes(number)}
                onClick={() =>
                  setSelected(
                    selected.includes(number)
                      ? selected.filter((week) => week !== number)
                      : [...selected, number],
                  )
                }
              >
                {number}
              </ToggleChip>
            ))}
          </div>
        )}
        {source.exceptions.some(isExceptionOf(place, entry.id)) && (
          <p className="flex items-center justify-between gap-3 rounded-control bg-info-surface py-1 pr-1 pl-3">
            {t('programStudio.hasException')}
            <Button
              variant="ghost"
              size="sm"
              onClick={() => finish(resetStudioManualException(source, place, entry.id))}
            >
              {t('programStudio.resetException')}
            </Button>
          </p>
        )}
        <StudioFieldValidity value={report}>
          <EntryFields
            source={source}
            entry={edited}
            isException={isException}
            onChange={(part) => setEdited({ ...edited, ...part })}
          />
        </StudioFieldValidity>
        <div className="flex min-h-7 items-center justify-between">
          {!isException && (
            <Checkbox
              label={t('programStudio.resetExceptions')}
              checked={resets}
              onChange={({ target }) => setResets(target.checked)}
            />
          )}
          {scope === 'pattern' && (
            <Button
              variant="ghost"
              size="sm"
              aria-expanded={isSwapping}
              onClick={() => setSwapping(!isSwapping)}
            >
              {t('programStudio.changeExercise')}
            </Button>
          )}
        </div>
        {scope === 'pattern' && isSwapping && (
          <EntryPicker
            companyContext={companyContext}
            onAdd={({ label, exercise_id, activity_type }) => {
              setEdited((latest) => ({ ...latest, label, exercise_id, activity_type }));
              setSwapping(false);
            }}
          />
        )}
      </div>
    </Dialog>
  );
}
