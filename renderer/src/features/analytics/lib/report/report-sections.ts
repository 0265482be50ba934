/*
 * Draws the body of the PDF report, one function per section. Each takes its part of the analytics
 * and writes a title, rows and, in some, a table straight to the page writer, so the order of the
 * calls is the order on paper. Formatting is left to the shared helpers, which the reader's unit
 * system and the client's time zone steer. The table at the end links the section options to the
 * functions, and the report's generator calls those that were asked for.
 */
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { metricUnitFor } from '@shared/metrics/catalogue';
import { i18n } from '@/i18n';
import {
  formatDate,
  formatDayMonth,
  formatMetricValue,
  formatNumber,
  formatPercent,
  formatWeight,
  NO_VALUE,
} from '@/lib/format';
import { goalCategoryLabel } from '@/lib/goal-category';
import { progressTrendLabel, resolveMetricLabel } from '@/lib/labels/metric-label';
import { completionTile, responseFigures, sizeOfChange } from '../figures';
import type { words } from './client-report.words';
import type { ReportOptions, ReportSection } from './report-types';
import type { ReportWriter } from './report-writer';

interface Reader extends ReportOptions {
  /** The client's own, in which a late session is still that evening's. */
  readonly timeZone: string;
}

/**
 * Returns nothing: the page writer holds the document and is changed in place. A section that
 * needs no reader settings leaves out the third parameter.
 */
type Draw = (page: ReportWriter, analytics: ClientAnalytics, reader: Reader) => void;

/**
 * Looks the word up at the time of drawing, so a report follows a language changed since this
 * module was loaded. Texts with placeholders go through `i18n.t` directly.
 */
const text = (key: keyof (typeof words)['analytics']['pdfReport']) =>
  i18n.t(`analytics.pdfReport.${key}`);

/**
 * The destructured parameter hides the function of the same name, so `workout` in the body means
 * the figures. The other sections do the same.
 */
const workout: Draw = (page, { workout }, { unitSystem, exerciseNames, timeZone }) => {
  const { summary, volume, intensity } = workout;
  page.sectionTitle(text('workoutPerformance'));
  page.row(text('sessions'), summary.totalSessions);
  page.row(text('sessions30d'), summary.totalSessions30d);
  page.row(text('perWeek'), formatNumber(summary.avgSessionsPerWeek.current, 1));
  page.row(i18n.t('analytics.sessionCompletion.label'), completionTile(i18n.t, workout).value);
  // A total of 0 is passed on as null, so it counts as no value and not as 0 kg lifted.
  page.row(
    text('totalVolume'),
    formatMetricValue(volume.totalVolume || null, 'kg', 0, NO_VALUE, unitSystem),
  );
  // The name found by the exercise's id comes first, and the one stored with the record is used
  // when there is none. The date is told in the client's zone: a set at 03:00 UTC on 1 February is
  // one of 31 January in Los Angeles.
  page.table(
    [text('columnExercise'), text('columnBest'), text('columnReps'), text('columnDate')],
    intensity.personalRecords.map((best) => [
      exerciseNames?.get(best.exerciseId ?? '') ?? best.exercise,
      formatWeight(best.weight, 1, NO_VALUE, unitSystem),
      best.reps,
      formatDate(best.date, NO_VALUE, timeZone),
    ]),
  );
};

const nutrition: Draw = (page, { nutrition }) => {
  const { trackedDays, expectedDays } = nutrition.adherence;
  page.sectionTitle(text('nutrition'));
  page.row(text('activePlans'), nutrition.activePlans);
  page.row(text('daysWithPlan'), nutrition.daysWithActivePlan);
  // Without expected days the share would read "0 of 0", so the row is left out.
  if (expectedDays)
    page.row(
      text('daysLogged'),
      i18n.t('analytics.pdfReport.share', { count: trackedDays, of: expectedDays }),
    );
};

const supplements: Draw = (page, { supplements }) => {
  page.sectionTitle(text('supplements'));
  page.row(text('activeSupplements'), supplements.activeSupplements);
  page.row(text('dosesScheduled'), supplements.adherence.total);
  page.row(text('dosesTaken'), supplements.adherence.completed);
  page.row(text('adherence'), formatPercent(supplements.adherence.rate));
};

const progress: Draw = (page, { progress }, { unitSystem, metricCatalog = new Map() }) => {
  // Fits i18next to the label helper, which calls with the key and the default text as two plain
  // arguments.
  const translate = (key: string, defaultValue: string) => i18n.t(key, { defaultValue });
  page.sectionTitle(text('progressMetrics'));
  page.note(i18n.t('analytics.clientPage.progress.withoutServerKept'));
  page.table(
    [text('columnMetric'), text('columnStart'), text('columnCurrent'), text('columnChange')],
    progress.trends.map((trend) => {
      // `??` keeps an empty unit, which is the answer for a plain count. The client's catalogue is
      // asked just for metrics that the shared one doesn't know.
      const unit = metricUnitFor(trend.metricKey) ?? metricCatalog.get(trend.metricKey)?.unit;
      // Writes a value with its day, such as "80 kg (05.01.)". The day is cut from the timestamp
      // as it stands, so no time zone can move it.
      const dated = (number: number, date: string | undefined) =>
        `${formatMetricValue(number, unit, 1, NO_VALUE, unitSystem)} (${formatDayMonth(date?.slice(0, 10))})`;
      // The sign of the change, -1, 0 or 1, becomes the index 0, 1 or 2. It is taken from `change`
      // because the size is written without one: -4 with a size of 5,0% gives "-5,0%".
      const sign = ['-', '', '+'][Math.sign(trend.change) + 1];
      return [
        progressTrendLabel(trend, (ref) =>
          resolveMetricLabel(ref, metricCatalog, translate, i18n.language),
        ),
        dated(trend.startValue, trend.history[0]?.date),
        dated(trend.currentValue, trend.lastUpdated),
        // One reading hasn't stayed the same.
        trend.dataPoints > 1 ? `${sign}${sizeOfChange(trend)}` : NO_VALUE,
      ];
    }),
  );
  // When the measurements are withheld, the row says that none are shared, since a count would
  // look like a client who measures nothing.
  const { isWithheld, metricsTracked, totalEntries } = progress.summary;
  page.row(
    text('metricsTracked'),
    isWithheld ? i18n.t('health.consent.noneShared') : metricsTracked,
  );
  // Null for the same reason: a total here would pass for a real number of entries.
  page.row(text('entries'), isWithheld ? null : totalEntries);
};

const goals: Draw = (page, { goals: { summary, progress, categories } }) => {
  page.sectionTitle(text('goals'));
  page.row(text('inProgress'), summary.inProgress);
  page.row(text('goalProgress'), formatPercent(progress.avgProgressPercent));
  page.row(text('completed'), summary.completed);
  // Categories are stored as keys and get their label in the current language; the counts go in
  // unformatted.
  page.table(
    [text('columnCategory'), text('goals'), text('completed')],
    categories.map(({ category, count, completed }) => [
      goalCategoryLabel(category, i18n.language),
      count,
      completed,
    ]),
  );
};

const communication: Draw = (page, { communication }) => {
  const { notes, messages } = communication;
  page.sectionTitle(text('communication'));
  page.row(text('notes30d'), notes.last30Days);
  page.row(text('messages30d'), messages.last30Days);
  // Takes the client's side of the figures from the same helper as the panel, so that both tell
  // the same rate.
  page.row(text('responsiveness'), responseFigures(communication).client);
};

/**
 * The `Record` type demands a function for every section, so a new one in `ReportSection` doesn't
 * compile until it is drawn here. The order of the entries has no effect, as the generator goes by
 * its own list.
 */
export const DRAW_SECTION: Readonly<Record<ReportSection, Draw>> = {
  includeWorkout: workout,
  includeNutrition: nutrition,
  includeSupplements: supplements,
  includeProgress: progress,
  includeGoals: goals,
  includeCommunication: communication,
};
