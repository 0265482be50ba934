/*
 * Lets the user choose report sections and download a client's analytics as a report. The hooks
 * gather what the report needs besides the analytics: profile, company, unit system and the
 * display names of metrics and exercises. The checkboxes edit the list of chosen sections, and the
 * button starts a mutation that joins all of this into one downloadReport call. The button stays
 * disabled while the profile loads or when no section is chosen.
 */
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { useExerciseCatalogNames } from '@/features/exercises/hooks/use-exercise-catalog';
import { useEntityDetail } from '@/hooks/use-entity';
import { useMetricDisplayNames } from '@/hooks/use-metric-display-names';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { useMutation } from '@/lib/query/view-query';
import { useLookupStore } from '@/stores/lookup-store';
import {
  REPORT_SECTION_LABELS,
  REPORT_SECTIONS,
  type ReportSection,
} from '../lib/report/report-types';

interface ClientReportExportPanelProps {
  analytics: ClientAnalytics;
  /** The switches to offer; all are on at first. */
  sections?: readonly ReportSection[];
}

export function ClientReportExportPanel({
  analytics,
  sections = REPORT_SECTIONS,
}: ClientReportExportPanelProps) {
  const { t } = useTranslation();
  const profile = useEntityDetail('profiles', analytics.clientId);
  const company = useLookupStore((state) => state.company);
  const unitSystem = useUnitSystem();
  const metricCatalog = useMetricDisplayNames().map;
  // Only the exercises that appear in the personal records are looked up, not the whole catalogue.
  const exerciseNames = useExerciseCatalogNames(
    analytics.workout.intensity.personalRecords.map(({ exerciseId }) => exerciseId),
  );
  // The prop only seeds this state, so a later change of sections does not reset the choice.
  // Switching a section off and on again moves it to the end, [a, b, c] to [b, c, a], which is
  // harmless because the list becomes an object of flags on saving.
  const [chosen, setChosen] = useState(sections);
  // As a mutation, its failure is reported and shown like any other.
  const save = useMutation({
    async mutationFn() {
      // Loaded on click, so the report code is not fetched just to show the panel. A failed load
      // rejects the mutation like a failed download.
      const { downloadReport } = await import('../lib/report/client-report');
      // The button waits for loading to end, so the name alone is used when the profile ended up
      // without data, for example after a failed request.
      const client = profile.data ?? { first_name: analytics.clientName };
      // Turns [a, b] into { a: true, b: true }. Sections switched off are absent rather than
      // false.
      const switches = Object.fromEntries(chosen.map((section) => [section, true]));
      await downloadReport(
        { client, company, analytics, generatedAt: new Date() },
        { ...switches, unitSystem, metricCatalog, exerciseNames },
      );
    },
  });
  return (
    <div className="flex flex-col gap-2">
      {sections.map((section) => (
        <Checkbox
          key={section}
          label={t(`analytics.clientPanel.export.${REPORT_SECTION_LABELS[section]}`)}
          checked={chosen.includes(section)}
          onChange={({ target }) =>
            setChosen(
              target.checked ? [...chosen, section] : chosen.filter((each) => each !== section),
            )
          }
        />
      ))}
      <Button
        variant="secondary"
        className="mt-2 w-full"
        loading={save.isPending}
        disabled={profile.isLoading || chosen.length === 0}
        onClick={() => save.mutate()}
      >
        <UIcon name="download" size={14} />
        {t(`analytics.clientPanel.export.${save.isPending ? 'generating' : 'downloadPdf'}`)}
      </Button>
    </div>
  );
}
