import { clamp } from '@shared/core/numbers';
import type { StudioPreview } from '@shared/programs/studio-preview';
import {
  MAX_BLOCK_REPEAT,
  type StudioBlock,
  type StudioEntry,
  type StudioSource,
  type StudioWeek,
} from '@shared/programs/studio-source';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Input, Select, UIcon } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { GlyphButton } from '@/components/ui/glyph-button';
import { ToggleChip } from '@/components/ui/rrule/toggle-chip';
import {
  duplicateStudioBlock,
  duplicateStudioWeek,
  expandedWeeks,
  newStudioBlock,
  newStudioWeek,
  rebaseStudioExceptions,
} from '../lib/studio-structure';
import { EntryDialog } from './entry-dialog';
import { ListActions } from './list-actions';
import { WeekEditor } from './week-editor';

/** A choice, not a number field: on the way to "12", a typed "1" would drop later weeks' exceptions. */
const REPEATS = Array.from({ length: MAX_BLOCK_REPEAT }, (_, index) => ({
  value: String(index + 1),
  label: `${index + 1} ×`,
}));

interface WeekGridProps {
  source: StudioSource;
  preview: StudioPreview;
  companyContext: boolean;
  onChange: (source: StudioSource) => void;
}

/** The blocks with their weeks, and below them the sessions of the chosen week. */
export function WeekGrid({ source, preview, companyContext, onChange }: WeekGridProps) {
  const { t } = useTranslation();
  const { blocks } = source;
  const [chosen, setChosen] = useState(1);
  const [opened, setOpened] = useState<{ sessionId: string; entry: StudioEntry }>();
  const weeks = expandedWeeks(blocks);
  const shown = weeks[clamp(chosen, 1, weeks.length) - 1];
  const excepted = new Set(source.exceptions.map(({ week }) => week));

  const setBlocks = (next: StudioBlock[]) => onChange(rebaseStudioExceptions(source, next));
  const changeBlock = (block: StudioBlock, part: Partial<StudioBlock>) =>
    setBlocks(blocks.with(blocks.indexOf(block), { ...block, ...part }));
  const changeWeek = (part: Partial<StudioWeek>) =>
    shown &&
    changeBlock(shown.block, {
      weeks: shown.block.weeks.with(shown.position, { ...shown.week, ...part }),
    });

  return (
    <div className="flex flex-col gap-3">
      {blocks.map((block, index) => (
        <div key={block.id} className="flex flex-wrap items-start gap-2">
          <div className="grid grid-cols-[200px_80px] gap-2">
            <Input
              aria-label={t('programStudio.blockName')}
              value={block.name}
              onChange={({ target }) => changeBlock(block, { name: target.value })}
            />
            <Select
              aria-label={t('programStudio.repeat')}
              value={String(block.repeat)}
              options={REPEATS}
              onChange={({ target }) => changeBlock(block, { repeat: Number(target.value) })}
            />
          </div>
          <div className="flex min-h-8 min-w-60 flex-1 flex-wrap items-center gap-1">
            {weeks
              .filter((week) => week.block === block)
              .map(({ number }) => (
                <ToggleChip
                  key={number}
                  className="figures flex items-center gap-1"
                  aria-label={t('programStudio.week', { number })}
                  selected={number === shown?.number}
                  onClick={() => setChosen(number)}
                >
                  {number}
                  {excepted.has(number) && (
                    <span
                      title={t('programStudio.exception')}
                      className="size-1.5 rounded-full bg-info"
                    />
                  )}
                </ToggleChip>
              ))}
            <GlyphButton
              icon="plus"
              label={t('programStudio.addWeek')}
              onClick={() => changeBlock(block, { weeks: [...block.weeks, newStudioWeek()] })}
            />
          </div>
          <ListActions
            kind="block"
            list={blocks}
            index={index}
            duplicate={duplicateStudioBlock}
            onChange={setBlocks}
          />
        </div>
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
          <div className="flex flex-wrap items-center gap-x-3 gap-y-1 border-hairline border-t pt-4">
            <h3 className="figures shrink-0 font-semibold">
              {t('programStudio.week', { number: shown.number })}
            </h3>
            <div className="w-52 shrink-0">
              <Input
                aria-label={t('programStudio.weekName')}
                placeholder={t('programStudio.weekName')}
                value={shown.week.name}
                onChange={({ target }) => changeWeek({ name: target.value })}
              />
            </div>
            <Checkbox
              label={t('programStudio.deload')}
              checked={shown.week.deload ?? false}
              onChange={({ target }) => changeWeek({ deload: target.checked || undefined })}
            />
            <div className="ml-auto">
              <ListActions
                kind="week"
                list={shown.block.weeks}
                index={shown.position}
                duplicate={duplicateStudioWeek}
                onChange={(next) => changeBlock(shown.block, { weeks: next })}
              />
            </div>
            {shown.block.repeat > 1 && (
              <p className="basis-full text-2xs text-foreground-subtle">
                {t('programStudio.repeatsHint', { times: shown.block.repeat })}
              </p>
            )}
          </div>
          <WeekEditor
            week={shown.week}
            computed={preview.weeks[shown.number - 1]}
            companyContext={companyContext}
            onChange={(sessions) => changeWeek({ sessions })}
            onOpenEntry={(sessionId, entry) => setOpened({ sessionId, entry })}
          />
          {opened && (
            <EntryDialog
              source={source}
              entry={opened.entry}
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
