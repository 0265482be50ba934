/*
 * Tests the week grid against changes that come from elsewhere, and against undo, moves and double
 * clicks. Some tests render the grid alone and pass a new source with rerender, as a save in
 * another tab would; others use Editor, which keeps a real draft and the shown week, so that
 * changes flow back into the grid. Buttons and fields are found by their translated names.
 */
import { compileStudioPreview } from '@shared/programs/studio-preview';
import type { StudioSource } from '@shared/programs/studio-source';
import { sampleSource } from '@shared/programs/testing/sample-source';
import { ACTIVITY_TYPES } from '@shared/training/activity-types';
import { fireEvent, render, screen } from '@testing-library/react';
import { type ComponentProps, useState } from 'react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { refuseStrayPresses } from '@/lib/input/double-click';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useStudioDraft } from '../hooks/use-studio-draft';
import { entriesOf, newStudioBlock, withEntries } from '../lib/studio-structure';
import { WeekGrid } from './week-grid';

signedIn();

const press = (name: string | RegExp) => fireEvent.click(screen.getByRole('button', { name }));

function changeSets(): void {
  const sets = screen.getByRole('spinbutton', { name: i18n.t('programStudio.sets') });
  fireEvent.change(sets, { target: { value: '4' } });
  press(i18n.t('common.apply'));
}

/**
 * Picks the kind first, because the list of the catalogue depends on it, and then the first
 * activity type.
 */
function addActivity(): void {
  const choose = (list: 'entryKind' | 'catalogEntry', option: string) => {
    fireEvent.click(screen.getByRole('combobox', { name: i18n.t(`programStudio.${list}`) }));
    fireEvent.click(screen.getByRole('option', { name: option }));
  };
  choose('entryKind', i18n.t('programStudio.activity'));
  choose('catalogEntry', String(ACTIVITY_TYPES[0]?.de));
  // Two buttons have this name while the dialog is open: the one that opened it and the one that
  // adds. The second is the one to press. If it were missing, nothing would be clicked and the
  // check of onChange would fail.
  const [, add] = screen.getAllByRole('button', { name: i18n.t('programStudio.addEntry') });
  if (add) fireEvent.click(add);
}

/**
 * The preview is compiled anew from the given source, so the two can't disagree. The props come
 * last and replace the defaults, such as week 1 and the callbacks that do nothing.
 */
const grid = (source: StudioSource, props: Partial<ComponentProps<typeof WeekGrid>> = {}) => (
  <WeekGrid
    source={source}
    preview={compileStudioPreview(source, { start_date: '2026-12-28' })}
    references={source.references}
    companyContext={false}
    week={1}
    onShowWeek={() => {}}
    onChange={() => {}}
    {...props}
  />
);

// Each row names the button that opens a dialog and the steps that finish it. Both dialogs end in
// a change of the whole source, which is where an older weight could slip back in.
it.each([
  ['changes an entry', /^Squat/, changeSets],
  ['adds another', i18n.t('programStudio.addEntry'), addActivity],
])(
  'keeps a weight that was saved elsewhere while a dialog is open that %s',
  (_, opener, finish) => {
    stubBridge({ exerciseCatalogPage: async () => ({ success: false, error: '' }) });
    const weighing = (value: number): StudioSource => {
      const source = sampleSource('program');
      const targets = { weight_kg: { mode: 'fixed', value } } as const;
      return { ...source, blocks: withEntries(source.blocks, (entry) => ({ ...entry, targets })) };
    };
    const onChange = vi.fn<(source: StudioSource) => void>();
    const { rerender } = render(grid(weighing(100), { onChange }), withCache());
    press(opener);
    // The dialog was opened on 100 kg, and 80 arrives while it is open. What it hands on must be
    // built on the newer source, so the squat has to keep 80.
    rerender(grid(weighing(80), { onChange }));
    finish();
    const [squat] = entriesOf(onChange.mock.lastCall?.[0].blocks ?? []);
    expect(squat?.targets.weight_kg?.value).toBe(80);
  },
);

it('leaves what is typed for an entry on the screen when a colleague removes it', () => {
  const source = sampleSource('program');
  const { rerender } = render(grid(source), withCache());
  press(/^Squat/);
  const notes = screen.getByLabelText(i18n.t('common.notes'));
  fireEvent.change(notes, { target: { value: 'Heels down' } });
  const apply = screen.getByRole('button', { name: i18n.t('common.apply') });
  expect(apply).toBeEnabled();
  // The block keeps its id but gets new content, so the squat is gone while there is still a week
  // to show. The grid draws the dialog only below a shown week.
  rerender(grid({ ...source, blocks: [{ ...newStudioBlock(), id: 'block' }] }));
  expect(notes).toHaveValue('Heels down');
  expect(screen.getByText(i18n.t('editorNotice.deleted'))).toBeVisible();
  expect(apply).toBeDisabled();
});

/**
 * Lives outside the component so that the draft gets the same object at each render.
 */
const opened = { value: sampleSource('program'), readAt: 0 };

function Editor() {
  const draft = useStudioDraft('program', opened, async () => {});
  const [week, onShowWeek] = useState(1);
  return (
    <>
      <button type="button" onClick={draft.undo}>
        {i18n.t('common.undo')}
      </button>
      {grid(draft.value, { week, onShowWeek, onChange: draft.change })}
    </>
  );
}

it('undoes what was typed for two weeks one after the other', () => {
  render(<Editor />, withCache());
  // A function, because the name field has the week's number as its key: another week brings
  // another element, and one that was kept would be stale.
  const field = () => screen.getByLabelText(i18n.t('programStudio.weekName'));
  const show = (number: number) => press(i18n.t('programStudio.week', { number }));
  const name = (value: string) => {
    field().focus();
    fireEvent.change(field(), { target: { value } });
  };
  press(i18n.t('programStudio.addWeek'));
  name('Light');
  show(2);
  name('Heavy');
  fireEvent.click(screen.getByText(i18n.t('common.undo')));
  // One undo takes back "Heavy" alone. Had both names been one step, week 1 would have lost
  // "Light" as well.
  expect(field()).toHaveValue('');
  show(1);
  expect(field()).toHaveValue('Light');
});

it('goes on with the week that is shown when it moves, or others come before it', () => {
  render(<Editor />, withCache());
  const isShown = (number: number) => {
    screen.getByRole('heading', { name: i18n.t('programStudio.week', { number }) });
    expect(screen.getByLabelText(i18n.t('programStudio.weekName'))).toHaveValue('Heavy');
  };
  press(i18n.t('programStudio.addWeek'));
  press(i18n.t('programStudio.addWeek'));
  press(i18n.t('programStudio.week', { number: 3 }));
  fireEvent.change(screen.getByLabelText(i18n.t('programStudio.weekName')), {
    target: { value: 'Heavy' },
  });
  // The week goes from place 3 to 2 and then to 1, and the grid must follow it each time.
  press(i18n.t('programStudio.moveEarlier.week'));
  press(i18n.t('programStudio.moveEarlier.week'));
  isShown(1);
  press(i18n.t('programStudio.duplicate.block'));
  // The block has three weeks and runs three times, which makes nine, so its copy starts at week
  // 10. A fourth week in the first block makes that twelve, and the same week of the copy becomes
  // number 13.
  press(i18n.t('programStudio.week', { number: 10 }));
  isShown(10);
  const [addWeek] = screen.getAllByRole('button', { name: i18n.t('programStudio.addWeek') });
  if (addWeek) fireEvent.click(addWeek);
  isShown(13);
});

it('duplicates a week once when that is double-clicked', () => {
  refuseStrayPresses();
  const onChange = vi.fn();
  render(grid(sampleSource('program'), { onChange }), withCache());
  const duplicate = screen.getByRole('button', { name: i18n.t('programStudio.duplicate.week') });
  // A browser counts the clicks of a double click in detail, so the second press comes with 2. The
  // source stays as it is between them, so the same button gets both.
  for (const detail of [1, 2]) {
    fireEvent.mouseDown(duplicate, { detail });
    fireEvent.click(duplicate, { detail });
  }
  expect(onChange).toHaveBeenCalledOnce();
});
