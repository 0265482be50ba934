/*
 * Lets the user choose which weeks an edit reaches, and says in words which weeks those are. All
 * state lives in the edit object passed in: the segments set its scope, and the week chips, shown
 * only for the "selected" scope, toggle its weeks. The help text is worked out from the places the
 * edit reaches, so it follows both.
 */
import { useTranslation } from 'react-i18next';
import { ToggleChip } from '@/components/ui/rrule/toggle-chip';
import { Segments } from '@/components/ui/segments';
import type { EntryEdit } from '../hooks/use-entry-edit';
import { makesExceptions, STUDIO_EDIT_SCOPES } from '../lib/studio-entry-edit';
import { weeksOf } from '../lib/studio-structure';

/** Which weeks an edit of one entry is meant for. */
export function EditScopeFields({ edit }: { edit: EntryEdit }) {
  const { t } = useTranslation();
  // Once the exercise was exchanged, scopes that would make exceptions are left out of the choice.
  const { scope, selected, reached, total, isException, isExchanged } = edit;
  const weeks = weeksOf(reached);
  // The reached weeks that are marked as deload, a subset of `weeks`.
  const deloads = weeksOf(reached.filter(({ week }) => week.deload));
  // True only if an edit reaches deload weeks together with others. With weeks 1 to 4 reached and
  // 4 a deload, 1 of 4 counts as mixed and week 4 is named; with deload weeks alone, the extra
  // sentence is left out. An exception never gets it.
  const isMixed = !isException && deloads.length > 0 && deloads.length < weeks.length;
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
