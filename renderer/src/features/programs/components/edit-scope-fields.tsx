import type { StudioEntry, StudioSource } from '@shared/programs/studio-source';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { ToggleChip } from '@/components/ui/rrule/toggle-chip';
import { Segments } from '@/components/ui/segments';
import type { EntryEdit } from '../hooks/use-entry-edit';
import {
  makesExceptions,
  reachOf,
  STUDIO_EDIT_SCOPES,
  type StudioPlace,
  studioEntryOccurrences,
} from '../lib/studio-entry-edit';
import { standsOf, weeksOf } from '../lib/studio-structure';

interface EditScopeFieldsProps {
  source: StudioSource;
  place: StudioPlace;
  entry: StudioEntry;
  edit: EntryEdit;
}

/** Which weeks an edit of one entry is meant for. */
export function EditScopeFields({
  source,
  place: { block_id },
  entry,
  edit,
}: EditScopeFieldsProps) {
  const { t } = useTranslation();
  const { scope, selected, isException, isExchanged } = edit;
  const reached = useMemo(
    () => standsOf(source.blocks, reachOf(entry, { scope, block_id })),
    [source, entry, scope, block_id],
  );
  const weeks = weeksOf(reached);
  const deloads = weeksOf(reached.filter(({ week }) => week.deload));
  const isMixed = !isException && deloads.length > 0 && deloads.length < weeks.length;
  const total = useMemo(() => studioEntryOccurrences(source, entry.track_id), [source, entry]);
  return (
    <>
      <div className="flex">
        <Segments
          aria-label={t('programStudio.editScope')}
          value={scope}
          onChange={edit.setScope}
          // An exception has sets and targets of its own, but no exercise.
          options={STUDIO_EDIT_SCOPES.filter(
            (value) => !isExchanged || !makesExceptions(value),
          ).map((value) => ({ value, label: t(`programStudio.scope.${value}`) }))}
        />
      </div>
      <p className="text-2xs text-foreground-muted">
        {t(`programStudio.scopeHelp.${scope}`, { weeks: weeks.join(', '), total })}
        {isMixed && ` ${t('programStudio.reachesDeload', { weeks: deloads.join(', ') })}`}
      </p>
      {scope === 'selected' && (
        <div className="flex flex-wrap gap-1">
          {edit.weeks.map((number) => (
            <ToggleChip
              key={number}
              aria-label={t('programStudio.week', { number })}
              selected={selected.includes(number)}
              onClick={() => edit.toggleWeek(number)}
            >
              {number}
            </ToggleChip>
          ))}
        </div>
      )}
    </>
  );
}
