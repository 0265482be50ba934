/*
 * Joins the editors of a programme source with its compiled preview under three tabs: the weeks,
 * the development rules and a preview table. The source belongs to the caller; edits go up through
 * onChange and return as a new source with a new preview. The workbench itself remembers the open
 * tab, the chosen week and the last simulation. A simulation asks the main process for a snapshot
 * and is shown only as long as the preview it was made for is the current one.
 */
import {
  compileStudioPreview,
  referencesOf,
  type StudioPreview,
  type StudioPreviewOptions,
} from '@shared/programs/studio-preview';
import type { StudioScope } from '@shared/programs/studio-protocol';
import { useDeferredValue, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FirstVisitPanel } from '@/components/layout/first-visit-panel';
import { Button, UIcon } from '@/components/ui';
import { TabStrip } from '@/components/ui/tabs';
import { useAction } from '@/hooks/use-action';
import { ipc, unwrap } from '@/lib/ipc';
import type { ProgramSchedule } from '../hooks/use-program-schedule';
import { studioSnapshotPreview } from '../lib/studio-values';
import { DevelopmentEditor } from './development-editor';
import { PreviewTable } from './preview-table';
import { ReferenceEditor, type SourceEditorProps } from './reference-editor';
import { WeekGrid } from './week-grid';

/**
 * These ids double as the last part of the translation keys for the tabs and as the type of the
 * open view.
 */
const VIEWS = ['weeks', 'development', 'preview'] as const;

/** Compiled behind the keystroke that changed the source. */
export function useStudioPreview(
  source: SourceEditorProps['source'],
  { start_date, reference_values }: StudioPreviewOptions,
): StudioPreview {
  // For a moment the result may belong to an older source than the one on screen. The options are
  // taken apart so that a caller may build a new options object on each render; only a new start
  // date or new reference values compile again.
  const settled = useDeferredValue(source);
  const values = useDeferredValue(reference_values);
  return useMemo(
    () => compileStudioPreview(settled, { start_date, reference_values: values }),
    [settled, start_date, values],
  );
}

interface SourceWorkbenchProps extends SourceEditorProps {
  /** Without one it is a template, whose weeks have no days yet. */
  schedule?: ProgramSchedule;
  /**
   * Besides telling the simulation which library it is for, the scope decides whether the grid
   * works in the company's context.
   */
  scope: StudioScope;
  /**
   * Has to come from the same source and options as given here, though it may lag behind the last
   * keystroke.
   */
  preview: StudioPreview;
  options: StudioPreviewOptions;
}

/** What the editors of a template and of an assigned program have in common. */
export function SourceWorkbench({
  schedule,
  scope,
  preview,
  options,
  ...editor
}: SourceWorkbenchProps) {
  const { t } = useTranslation();
  // The chosen week stays undefined until somebody picks one, so the grid follows the calendar
  // until then.
  const [view, setView] = useState<(typeof VIEWS)[number]>('weeks');
  /** In an assigned program the client's, until another is chosen. */
  const [week, setWeek] = useState<number>();
  // The last week that has begun. With weeks starting on the 5th, 12th and 19th and today the
  // 14th, it is the second. Without a schedule, or before the first start, there is none and the
  // grid shows week 1.
  const current = preview.weeks.findLast(
    ({ index }) => schedule && schedule.startOf(index) <= schedule.today,
  );
  // The field that it means is marked there; the preview lists the others.
  const isInRule = preview.issues.some(({ path }) => path.startsWith('rules/'));
  // The preview is stored with its result and compared by identity when the table is drawn. A
  // newly compiled preview therefore retires the simulation without anything having to clear it.
  const [simulation, setSimulation] = useState<{ of: StudioPreview; result: StudioPreview }>();
  const { run, isBusy } = useAction();
  async function simulate(): Promise<void> {
    const { snapshot } = unwrap(
      await ipc.programStudio.simulate(scope, { source: editor.source, ...options }),
    );
    // This is the preview from the moment of the click. If the programme was edited and compiled
    // again while the answer was on its way, the two no longer match and the late result is not
    // shown.
    setSimulation({
      of: preview,
      result: studioSnapshotPreview(preview, snapshot, t('programStudio.simulated')),
    });
  }
  // The weeks are hidden with an attribute rather than removed, so the grid keeps its state when
  // the tab changes; the preview table is built anew on each visit. The grid gets the references
  // with the client's values filled in, whereas the reference editor works on the source's own
  // examples. One issue in a rule is enough for the issue button to lead to the development tab.
  return (
    <>
      <div className="flex items-center justify-between border-hairline border-b">
        <TabStrip
          tabs={VIEWS.map((id) => ({ id, label: t(`programStudio.view.${id}`) }))}
          value={view}
          onChange={setView}
          className="-mb-px border-transparent"
        />
        {preview.issues.length > 0 && (
          <Button
            variant="ghost"
            size="sm"
            onClick={() => setView(isInRule ? 'development' : 'preview')}
          >
            <UIcon name="alert-triangle" size={14} className="text-warning-ink" />
            {t('programStudio.issueCount', { count: preview.issues.length })}
          </Button>
        )}
      </div>
      <div hidden={view !== 'weeks'}>
        <WeekGrid
          {...editor}
          preview={preview}
          references={referencesOf(editor.source, options.reference_values)}
          companyContext={scope === 'company'}
          schedule={schedule}
          week={week ?? current?.index ?? 1}
          onShowWeek={setWeek}
        />
      </div>
      {/* Stays mounted: a field may hold a time that can't be read yet. */}
      <FirstVisitPanel active={view === 'development'}>
        {() => (
          <div hidden={view !== 'development'} className="flex max-w-rows flex-col gap-8">
            <ReferenceEditor {...editor} />
            <DevelopmentEditor {...editor} />
          </div>
        )}
      </FirstVisitPanel>
      {view === 'preview' && (
        <div className="relative">
          <Button
            variant="secondary"
            size="sm"
            className="absolute -top-1 right-0"
            loading={isBusy}
            onClick={() => run(simulate)}
          >
            {t('programStudio.simulate')}
          </Button>
          <PreviewTable
            preview={simulation?.of === preview ? simulation.result : preview}
            schedule={schedule}
          />
        </div>
      )}
    </>
  );
}
