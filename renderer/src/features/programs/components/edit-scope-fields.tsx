import type { StudioSource } from '@shared/programs/studio-source';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { ToggleChip } from '@/components/ui/rrule/toggle-chip';
import { Segments } from '@/components/ui/segments';
import type { EntryEdit } from '../hooks/use-entry-edit';
import {
  STUDIO_EDIT_SCOPES,
  type StudioPlace,
  studioEntryOccurrences,
} from '../lib/studio-entry-edit';
import { occurrencesBySession } from '../lib/studio-structure';

interface EditScopeFieldsProps {
  source: StudioSource;
  place: StudioPlace;
  trackId: string;
  edit: EntryEdit;
  disabled: boolean;
}

/** Which weeks an edit of one entry is meant for. */
export function EditScopeFields({ source, place, trackId, edit, disabled }: EditScopeFieldsProps) {
  const { t } = useTranslation();
  const { scope, selected } = edit;
  const weeks = useMemo(
    () =>
      (occurrencesBySession(source.blocks).get(place.session_id) ?? []).map(({ number }) => number),
    [source, place.session_id],
  );
  const total = useMemo(() => studioEntryOccurrences(source, trackId), [source, trackId]);
  return (
    <>
      <div className="flex">
        <Segments
          aria-label={t('programStudio.editScope')}
          disabled={disabled}
          value={scope}
          onChange={edit.setScope}
          options={STUDIO_EDIT_SCOPES.map((value) => ({
            value,
            label: t(`programStudio.scope.${value}`),
          }))}
        />
      </div>
      <p className="text-2xs text-foreground-muted">
        {t(`programStudio.scopeHelp.${scope}`, { weeks: weeks.join(', '), total })}
      </p>
      {scope === 'selected' && (
        <div className="flex flex-wrap gap-1">
          {weeks.map((number) => (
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
