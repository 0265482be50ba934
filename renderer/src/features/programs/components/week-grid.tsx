/*
 * Draws the blocks of a program and the chosen week, and turns each edit into a whole new source
 * for onChange. Blocks hold weeks as a pattern; expandedWeeks numbers them through with their
 * repetitions, and these numbers pick the shown week, its preview and its exceptions. Edits of a
 * week pass through changeWeek and changeBlock to setBlocks, which also keeps the exceptions and
 * the shown number in step. Lookups go by object identity, so blocks and weeks must come from the
 * current source.
 */
import { clamp } from '@shared/core/numbers';
import { expandedWeeks } from '@shared/programs/expanded-weeks';
import type { StudioPreview } from '@shared/programs/studio-preview';
import type {
  StudioBlock,
  StudioEntry,
  StudioReference,
  StudioSource,
  StudioWeek,
} from '@shared/programs/studio-source';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import type { ProgramSchedule } from '../hooks/use-program-schedule';
import {
  type Duplicable,
  newStudioBlock,
  rebaseStudioExceptions,
  withDuplicate,
} from '../lib/studio-structure';
import { BlockRow } from './block-row';
import { EntryDialog } from './entry-dialog';
import { ListActions } from './list-actions';
import { WeekEditor } from './week-editor';
import { WeekHead } from './week-head';

interface WeekGridProps {
  source: StudioSource;
  preview: StudioPreview;
  /** As the preview reckons with them. */
  references: StudioReference[];
  companyContext: boolean;
  schedule?: ProgramSchedule | undefined;
  week: number;
  onShowWeek: (week: number) => void;
  onChange: (source: StudioSource) => void;
}

/** The blocks with their weeks, and below them the sessions of the chosen week. */
export function WeekGrid({
  source,
  preview,
  references,
  companyContext,
  schedule,
  week,
  onShowWeek,
  onChange,
}: WeekGridProps) {
  const { t } = useTranslation();
  const { blocks } = source;
  // Keeps the entry as it was when opened. It stands in when the entry can't be found any more, so
  // the dialog can stay open with what was typed.
  const [opened, setOpened] = useState<{ sessionId: string; entry: StudioEntry }>();
  const weeks = expandedWeeks(blocks);
  // The number counts from 1 and may lie past the end after weeks were removed: week 5 of 3 shows
  // the third. Without any weeks, shown is undefined and only the blocks are drawn.
  const shown = weeks[clamp(week, 1, weeks.length) - 1];
  // As it is now: another tab or a colleague may have gone on with it while its dialog is open.
  const openedEntry = shown?.week.sessions
    .find(({ id }) => id === opened?.sessionId)
    ?.entries.find(({ id }) => id === opened?.entry.id);
  const weeksWithException = new Set(source.exceptions.map(({ week }) => week));

  /** One for each repetition of its block. */
  const numbersOfShown = (all: readonly StudioBlock[]) =>
    expandedWeeks(all).flatMap(({ week, number }) => (week === shown?.week ? number : []));
  // Exceptions name a week by its number, so they have to be rebased whenever the blocks change,
  // or they would land on another week.
  function setBlocks(next: StudioBlock[]): void {
    onChange(rebaseStudioExceptions(source, next));
    // Whoever moves a week goes on with it, not with the one that came in its place.
    const moved = numbersOfShown(next)[numbersOfShown(blocks).indexOf(shown?.number ?? 0)];
    // With two weeks that run three times, the second has the numbers 2, 4 and 6. If 4 is shown
    // and the week moves up, its numbers become 1, 3 and 5, and 3 is shown next. A week that was
    // edited is a new object and one that was removed is gone; neither is found, so the number
    // stays.
    if (moved) onShowWeek(moved);
  }
  const duplicate = (part: Duplicable) => onChange(withDuplicate(source, part));
  const changeBlock = (block: StudioBlock, part: Partial<StudioBlock>) =>
    setBlocks(blocks.with(blocks.indexOf(block), { ...block, ...part }));
  // Replaces the week in its block's pattern, so the change reaches each repetition of it.
  const changeWeek = (part: Partial<StudioWeek>) =>
    shown &&
    changeBlock(shown.block, {
      weeks: shown.block.weeks.map((week) => (week === shown.week ? { ...week, ...part } : week)),
    });

  // The preview lists weeks from 0, hence the number less one. The dialog gets isRemoved when its
  // entry is no longer in the shown week, and falls back on the entry that was opened.
  return (
    <div className="flex flex-col gap-3">
      {blocks.map((block, index) => (
        <BlockRow
          key={block.id}
          block={block}
          weeks={weeks.filter((week) => week.block === block).map(({ number }) => number)}
          weeksWithException={weeksWithException}
          shownWeek={shown?.number}
          onShowWeek={onShowWeek}
          onChange={(part) => changeBlock(block, part)}
        >
          <ListActions
            kind="block"
            list={blocks}
            index={index}
            onDuplicate={duplicate}
            onChange={setBlocks}
          />
        </BlockRow>
      ))}
      <Button
        variant="ghost"
        size="sm"
        className="self-start"
        onClick={() => setBlocks([...blocks, newStudioBlock()])}
      >
        <UIcon name="plus" size={14} />
        {t('programStudio.addBlock')}
      </Button>
      {shown && (
        <>
          <WeekHead
            shown={shown}
            schedule={schedule}
            onChange={changeWeek}
            onDuplicate={duplicate}
            onChangeBlock={(part) => changeBlock(shown.block, part)}
          />
          <WeekEditor
            blocks={blocks}
            week={shown.week}
            computed={preview.weeks[shown.number - 1]}
            companyContext={companyContext}
            onChange={(sessions) => changeWeek({ sessions })}
            onDuplicate={duplicate}
            onOpenEntry={(sessionId, entry) => setOpened({ sessionId, entry })}
          />
          {opened && (
            <EntryDialog
              source={source}
              references={references}
              entry={openedEntry ?? opened.entry}
              isRemoved={!openedEntry}
              place={{ block_id: shown.block.id, session_id: opened.sessionId, week: shown.number }}
              companyContext={companyContext}
              onChange={onChange}
              onClose={() => setOpened(undefined)}
            />
          )}
        </>
      )}
    </div>
  );
}
