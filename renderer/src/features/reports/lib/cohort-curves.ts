import type { CohortResult } from '@shared/analytics/company-jobs';
import { isSmallCohort } from '@/features/analytics/lib/grading';
import { calendarDatePart, formatMonthYear } from '@/lib/format';

/** The server names a cohort by its month, "2026-05". */
export const monthName = (month: string) => formatMonthYear(calendarDatePart(`${month}-01`), month);

/** How many clients of each month's start are left, month by month. */
export const curvesOf = (retention: CohortResult['retention']) =>
  Object.entries(retention).map(([month, series]) => {
    const size = series[0]?.clientsTotal ?? 0;
    const points = series.map((point) => ({
      label: `M${point.monthsSinceStart}`,
      value: point.retentionRate * 100,
    }));
    return {
      month: monthName(month),
      series,
      size,
      points,
      isSmall: isSmallCohort(size),
      last: series.at(-1),
    };
  });

export type CohortCurve = ReturnType<typeof curvesOf>[number];
