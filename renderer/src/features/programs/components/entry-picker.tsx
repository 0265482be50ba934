/*
 * Searches for an exercise or an activity and hands the chosen one to `onAdd` as a new entry.
 * Exercises come page by page from the catalogue, activities from a fixed list filtered here. The
 * choice is kept apart from the results, so it survives turning the page, but a new kind or search
 * text drops it. In a company's context an exercise has to pass the promotion gate before it is
 * added, which may take a while, so the newest `onAdd` is kept in a ref.
 */
import { EMPTY_EXERCISE_FILTER } from '@shared/exercises/filter';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import type { StudioEntry } from '@shared/programs/studio-source';
import { containsText } from '@shared/text/contains-text';
import { catalogLanguage } from '@shared/training/activity-catalogue';
import { ACTIVITY_TYPES } from '@shared/training/activity-types';
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, ErrorState, Input, Select } from '@/components/ui';
import { PageNavigation } from '@/components/ui/page-navigation';
import { useExerciseCatalogPage } from '@/features/exercises/hooks/use-exercise-catalog';
import { usePromotionGate } from '@/features/exercises/hooks/use-promotion-gate';
import { newStudioEntry } from '../lib/studio-structure';

/**
 * The most activities named in the hint below the search field: with five matches, the first three
 * are listed.
 */
const SHOWN_ACTIVITIES = 3;

interface EntryPickerProps {
  onAdd: (entry: StudioEntry) => void;
  /** Releasing a company's program shares the trainer's own exercises, so they are asked first. */
  companyContext: boolean;
  /**
   * Replaces the text of the add button, for a caller that exchanges an entry instead of adding
   * one.
   */
  addLabel?: string;
}

export function EntryPicker({ onAdd, companyContext, addLabel }: EntryPickerProps) {
  const { t, i18n } = useTranslation();
  const [kind, setKind] = useState('exercise');
  const [search, setSearch] = useState('');
  // Keeps the label with the id, because the chosen exercise may no longer be on the loaded page
  // when it is added or shown.
  const [choice, setChoice] = useState<{ value: string; label: string }>();
  // Called for both kinds, as hooks can't be conditional; its results and errors are shown only
  // for exercises.
  const catalog = useExerciseCatalogPage({ ...EMPTY_EXERCISE_FILTER, search });
  const gate = usePromotionGate({ templateRelease: true });
  // A question may stand between the choice and this, and the program have changed meanwhile.
  const latestAdd = useRef(onAdd);
  // Has no dependency list, so it runs after each render and the ref holds the `onAdd` of the
  // latest one.
  useLayoutEffect(() => {
    latestAdd.current = onAdd;
  });
  const isExercise = kind === 'exercise';
  // Matches the German and the English name whatever the current language, but labels the result
  // in the catalogue's language for it.
  const activities = ACTIVITY_TYPES.filter(({ de, en }) => containsText(search, de, en)).map(
    (type) => ({ value: type.key, label: type[catalogLanguage(i18n.language)] }),
  );
  const found = isExercise
    ? // By its own name: the exercise of each machine is displayed by that of all.
      catalog.exercises.map(({ id, name, nameI18n }) => ({
        value: id,
        label: exerciseDisplayName({ name, nameI18n }, i18n.language),
      }))
    : activities;
  // Activities that match while exercises are being searched. They are only named in a hint and
  // can't be chosen until the kind is switched.
  const elsewhere = isExercise && search.trim() ? activities : [];
  // The choice stays an option on another page.
  const options =
    choice && !found.some(({ value }) => value === choice.value) ? [choice, ...found] : found;
  // While exercises are loading the list doesn't count as empty, so the placeholder doesn't claim
  // too early that nothing was found.
  const isEmpty = options.length === 0 && !(isExercise && catalog.isLoading);
  // Wraps a setter so that changing the kind or the search also drops the choice. Otherwise an
  // exercise's id could be added as an activity.
  const narrow =
    (set: (value: string) => void) =>
    ({ target }: { target: { value: string } }) => {
      set(target.value);
      setChoice(undefined);
    };

  async function add(): Promise<void> {
    if (!choice) return;
    // Cleared before the gate is asked, so a second click or Enter during the question finds no
    // choice and can't add the entry twice. If the gate refuses, nothing is added and a new choice
    // has to be made.
    setChoice(undefined);
    // An activity's key goes in the third argument, an exercise's id in the second. Activities
    // need no gate and are added at once; exercises pass it only in a company's context and then
    // use the ref, as `onAdd` may be outdated after the wait.
    if (!isExercise) onAdd(newStudioEntry(choice.label, undefined, choice.value));
    else if (!companyContext || (await gate.admit([choice.value])))
      latestAdd.current(newStudioEntry(choice.label, choice.value));
  }

  /** Enter takes the first match, and once more adds it. */
  function onKeyDown(event: KeyboardEvent): void {
    if (event.key !== 'Enter') return;
    // Also tells a surrounding dialog that this Enter has been used: the entry dialog skips events
    // whose default was prevented.
    event.preventDefault();
    // Without a choice, Enter does nothing for a blank search or while a page is being fetched,
    // when the list may still belong to the previous text. A match by displayed name comes first.
    // The first result is the fallback only if no activity matches; otherwise nothing is chosen
    // and the hint points to the activities.
    if (choice) void add();
    else if (search.trim() && !(isExercise && catalog.paging.isFetching))
      // An exercise may be found by its name in another language, which "run" is a part of.
      setChoice(
        found.find(({ label }) => containsText(search, label)) ??
          (elsewhere.length === 0 ? found[0] : undefined),
      );
  }

  // The gate's dialog is rendered at the end, as the question that `add` waits for is put there.
  return (
    <div className="grid grid-cols-2 gap-3">
      <Select
        label={t('programStudio.entryKind')}
        value={kind}
        options={(['exercise', 'activity'] as const).map((value) => ({
          value,
          label: t(`programStudio.${value}`),
        }))}
        onChange={narrow(setKind)}
      />
      <Input
        autoFocus
        label={t('programStudio.searchCatalog')}
        value={search}
        hint={
          elsewhere.length > 0 &&
          t('programStudio.foundActivities', {
            names: elsewhere
              .slice(0, SHOWN_ACTIVITIES)
              .map(({ label }) => label)
              .join(', '),
          })
        }
        onChange={narrow(setSearch)}
        onKeyDown={onKeyDown}
      />
      <div className="col-span-full flex flex-col gap-3">
        <Select
          label={t('programStudio.catalogEntry')}
          placeholder={t(isEmpty ? 'common.nothingFound' : 'programStudio.chooseEntry')}
          disabled={options.length === 0}
          value={choice?.value ?? ''}
          options={options}
          onChange={({ target }) => setChoice(options.find(({ value }) => value === target.value))}
        />
        {isExercise && catalog.error && (
          <ErrorState variant="compact" error={catalog.error} onRetry={catalog.refetch} />
        )}
        {isExercise && <PageNavigation paging={catalog.paging} />}
        <Button size="sm" className="self-end" disabled={!choice} onClick={add}>
          {addLabel ?? t('programStudio.addEntry')}
        </Button>
      </div>
      {gate.dialog}
    </div>
  );
}
