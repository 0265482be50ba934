import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import type { UnitSystem } from '@/lib/format';
import type { PersonNameSource } from '@/lib/person-name';

/** Each with the label of its switch. */
export const REPORT_SECTION_LABELS = {
  includeWorkout: 'workoutPerformance',
  includeNutrition: 'nutritionCompliance',
  includeSupplements: 'supplementCompliance',
  includeProgress: 'progressMetrics',
  includeGoals: 'goals',
  includeCommunication: 'communication',
} as const;
export type ReportSection = keyof typeof REPORT_SECTION_LABELS;
export const REPORT_SECTIONS = Object.keys(REPORT_SECTION_LABELS) as readonly ReportSection[];

/** A section that is not named is left out. */
export type ReportOptions = { readonly [Section in ReportSection]?: boolean } & {
  readonly unitSystem?: UnitSystem;
  /** The company's own names of its metrics. */
  readonly metricCatalog?: ReadonlyMap<
    string,
    { readonly name: string; readonly unit?: string | null }
  >;
  /** In the reader's language, by id. */
  readonly exerciseNames?: ReadonlyMap<string, string>;
};

export interface ReportData {
  readonly client: PersonNameSource & { readonly timezone?: string | null };
  readonly company?: { readonly name?: string | null };
  readonly analytics: ClientAnalytics;
  readonly generatedAt: Date;
}
