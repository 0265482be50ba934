import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import type { UnitSystem } from '@/lib/format';
import type { PersonNameSource } from '@/lib/person-name';

export const REPORT_SECTIONS = [
  'includeWorkout',
  'includeNutrition',
  'includeSupplements',
  'includeProgress',
  'includeGoals',
  'includeCommunication',
] as const;
export type ReportSection = (typeof REPORT_SECTIONS)[number];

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
