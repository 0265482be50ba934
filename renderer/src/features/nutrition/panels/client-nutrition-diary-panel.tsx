/*
 * Shows what a client has eaten, one week at a time, with a summary per day and the meals of the
 * chosen day, and lets the trainer log food. The chosen day drives everything: the week to read,
 * the plan meals and the sections all derive from it. It can be set by the controls here or by a
 * navigation request from elsewhere, which is used once and then cleared.
 */
import { addDays, eachDay, isoMonday } from '@shared/days/civil-day';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NoRecords } from '@/components/no-records';
import { Button, ErrorState, Spinner } from '@/components/ui';
import { DateTimeInput } from '@/components/ui/date-time-input';
import { GlyphButton } from '@/components/ui/glyph-button';
import type { PanelProps } from '@/features/contribution';
import { useCalendarNavigation } from '@/hooks/use-calendar-navigation';
import { useClientContractId } from '@/hooks/use-client-contract-id';
import { useChosenDay, useLocalToday } from '@/hooks/use-client-day';
import { useTablePermission } from '@/hooks/use-table-permission';
import { useUnfetchedSince } from '@/hooks/use-unknown-days';
import { formatLongWeekdayDate } from '@/lib/format';
import { DailySummary } from '../components/diary/daily-summary';
import { LogFood } from '../components/diary/log-food';
import { MealGroup } from '../components/diary/meal-group';
import { RowAction } from '../components/row-action';
import { useClientNutritionEntries } from '../hooks/use-client-nutrition-entries';
import { useClientActivePlanMeals } from '../hooks/use-nutrition-plans';
import { buildDiaryMealSections, diaryDestinations } from '../lib/diary-sections';

/**
 * The key gives each client a fresh panel, so neither the chosen day nor an open form passes to
 * the next client.
 */
export const ClientNutritionDiaryPanelWrapper = ({ clientId }: PanelProps) => (
  <ClientNutritionDiaryPanel key={clientId} userId={clientId} />
);

function ClientNutritionDiaryPanel({ userId }: { userId: string }) {
  const { t } = useTranslation();
  const today = useLocalToday();
  const unfetchedSince = useUnfetchedSince(userId);
  const { navigation, clear } = useCalendarNavigation(userId, 'nutritionDiary');
  const [isLogging, setLogging] = useState(false);
  // Besides today, the choice depends on whether food is being logged and on the date of a pending
  // navigation request.
  const [day, setDay] = useChosenDay(today, isLogging, navigation?.date);
  // The diary doesn't wait for a contract, unlike the panels inside WithWorkspaceContract; the id
  // is only needed for logging.
  const { contractId } = useClientContractId(userId);
  const { canCreate } = useTablePermission('nutrition_entries');
  // Monday to Sunday around the chosen day: a Wednesday gives the Monday two days before and the
  // Sunday four days after. Another day of the same week leaves both dates unchanged.
  const week = { startDate: isoMonday(day), endDate: addDays(isoMonday(day), 6) };
  const { entriesByDate, dailyTotals, isLoading, error, refetch } = useClientNutritionEntries(
    userId,
    week,
  );
  // The plan's meals on that day, used twice: to group the entries into sections and to offer
  // places to log into.
  const destinations = diaryDestinations(useClientActivePlanMeals(userId, day), (type) =>
    t(`nutrition.mealType.${type}`),
  );
  // A day without entries is missing from the map, hence the empty list.
  const sections = buildDiaryMealSections(entriesByDate.get(day) ?? [], destinations);

  // Also closes the form, which is mounted only while isLogging is true. The day on screen is set
  // explicitly first, even if it was just the default until now.
  function toggleLogging(): void {
    setDay(day);
    setLogging(!isLogging);
  }
  // Clearing the request after using it matters: if it stayed, it could pull the trainer back to
  // its date after another day was chosen.
  useEffect(() => {
    if (!navigation) return;
    setDay(navigation.date);
    clear();
  }, [navigation, clear, setDay]);

  // Emptying the date field yields an empty string, which is ignored so that there is always a
  // valid day. A summary without totals means "nothing logged" only if isRead is true, that is, if
  // the week has loaded without an error and the day isn't one still unfetched. LogFood is keyed
  // by the contract, so it starts anew when the contract id arrives or changes.
  return (
    <div className="flex flex-col gap-3">
      <div className="flex items-center gap-1">
        <GlyphButton
          icon="chevron-left"
          label={t('nutrition.diary.previousWeek')}
          onClick={() => setDay(addDays(day, -7))}
        />
        <DateTimeInput
          type="date"
          aria-label={t('common.day')}
          value={day}
          onChange={(chosen) => chosen && setDay(chosen)}
          className="h-7 w-36"
        />
        <GlyphButton
          icon="chevron-right"
          label={t('nutrition.diary.nextWeek')}
          onClick={() => setDay(addDays(day, 7))}
        />
        <Button variant="ghost" size="sm" disabled={day === today} onClick={() => setDay(today)}>
          {t('nutrition.diary.today')}
        </Button>
        {isLoading && <Spinner size="sm" />}
      </div>
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      <div className="grid grid-cols-[repeat(auto-fit,minmax(116px,1fr))] gap-2">
        {eachDay(week.startDate, week.endDate).map((each) => (
          <DailySummary
            key={each}
            day={each}
            totals={dailyTotals.get(each)}
            isRead={!isLoading && !error && !unfetchedSince(each)}
            isToday={each === today}
            isSelected={each === day}
            onSelect={() => setDay(each)}
          />
        ))}
      </div>
      <div className="mt-1 flex h-7 items-center justify-between">
        <h3 className="font-semibold">{formatLongWeekdayDate(day)}</h3>
        {canCreate && (
          <RowAction
            icon="plus"
            variant="secondary"
            aria-expanded={isLogging}
            onClick={toggleLogging}
          >
            {t('nutrition.diary.logFood')}
          </RowAction>
        )}
      </div>
      {isLogging && (
        <LogFood
          key={contractId}
          userId={userId}
          contractId={contractId}
          day={day}
          destinations={destinations}
          onClose={toggleLogging}
        />
      )}
      {!isLoading && !error && sections.length === 0 && (
        <NoRecords
          clientId={userId}
          from={day}
          icon="cutlery"
          title={t('nutrition.diary.empty')}
          description={t('nutrition.diary.emptyHelp')}
        />
      )}
      <div>
        {sections.map((section) => (
          <MealGroup key={section.key} section={section} />
        ))}
      </div>
    </div>
  );
}
