/*
 * Drives the set editor through its visible fields and buttons, then checks both what it hands to
 * its owner and what it still holds as unsaved text. `Host` plays the owner: it feeds each change
 * back as the new sets and reports the first of them. The cases cover typed and pasted cells,
 * mini-sets that are applied, refused or overtaken by another change, and columns that must
 * outlive their last value. Elements are found by their German labels, so a changed translation
 * can break a query.
 */
import { type SetPrescription, serializeSetPrescription } from '@shared/training/set-prescription';
import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { allEditors } from '@/lib/editors/editor-registry';
import { unsavedTexts } from '@/lib/editors/typed-words';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { SetEditorInline } from './set-editor-inline';

signedIn();

const SCHEMA = { metrics: ['reps', 'tempo', 'pace'] };
const SCOPE = { sourceId: 'template', unavailable: false, isCurrent: () => true };
/**
 * Positions among the text boxes of the page, not of the row. They hold while the columns follow
 * the order of `SCHEMA` and no other text box comes before them.
 */
const CELLS = { reps: 0, tempo: 1, pace: 2 } as const;

const BEFORE: SetPrescription = { reps: 5, extras: { tempo: '30X0' } };

interface HostProps {
  before?: SetPrescription;
  onStored: (set: SetPrescription | undefined) => void;
}

/**
 * The editor stores nothing itself, so without this state every keystroke would meet the old set
 * again.
 */
function Host({ before = BEFORE, onStored }: HostProps) {
  const [sets, setSets] = useState<readonly SetPrescription[]>([before]);
  return (
    <SetEditorInline
      sets={sets}
      onChange={(next) => {
        setSets(next);
        onStored(next[0]);
      }}
      metricsSchema={SCHEMA}
      draftRecovery={SCOPE}
    />
  );
}

// Each case lists the cell, the typed text, the part of the stored set to expect and whether an
// editor is still dirty. In "8-" the 8 alone is readable, yet the unfinished range has to bring
// back the earlier 5. The pace "5.30" is 5 × 60 + 30 = 330 seconds.
it.each([
  ['reps', '8-12', { reps: 12, reps_min: 8, reps_max: 12 }, false],
  ['reps', '8-', { reps: 5 }, true],
  ['tempo', '3110', { tempo_down: 3, pause_bottom: 1, tempo_up: 1, pause_top: 0 }, false],
  ['tempo', 'slow', { tempo: '30X0' }, true],
  ['pace', '5.30', { pace: 330 }, false],
] as const)('stores the %s typed as "%s" as %j; a close asks about it: %s', async (...typed) => {
  const [cell, text, stored, asks] = typed;
  // Starts as the set before typing, so a case in which nothing gets stored still has something to
  // compare.
  let set: SetPrescription | undefined = BEFORE;
  render(<Host onStored={(next) => (set = next)} />, withCache());
  // The selection spans the whole present text, so typing replaces it; otherwise "8-12" would be
  // added behind the 5.
  await userEvent.type(screen.getAllByRole('textbox')[CELLS[cell]] ?? document.body, text, {
    initialSelectionStart: 0,
    initialSelectionEnd: 9,
  });
  expect(serializeSetPrescription(set ?? {})).toMatchObject(stored);
  expect(allEditors().some((editor) => editor.isDirty())).toBe(asks);
});

it('reads a pasted weight as it would read a typed one', () => {
  const metricsSchema = { metrics: ['weight'] };
  render(
    <SetEditorInline sets={[{}]} onChange={vi.fn()} metricsSchema={metricsSchema} />,
    withCache(),
  );
  // Takes the place of the browser's text insertion, so the test sees the text handed over and the
  // field itself stays unchanged.
  const insert = vi.fn();
  Object.assign(document, { execCommand: insert });
  const clipboardData = { getData: () => '61,235 kg' };
  fireEvent.paste(screen.getByRole('textbox', { name: /Gewicht/ }), { clipboardData });
  expect(insert).toHaveBeenCalledWith('insertText', false, '61,235');
});

it('keeps the reps of a rest-pause set whose mini-sets are applied as they were offered', async () => {
  const onStored = vi.fn();
  render(<Host before={{ reps: 10, isRestPause: true }} onStored={onStored} />, withCache());
  await userEvent.click(screen.getByRole('button', { name: 'Minisätze festlegen' }));
  await userEvent.click(screen.getByRole('button', { name: 'Übernehmen' }));
  expect(screen.queryByRole('button', { name: 'Übernehmen' })).toBeNull();
  // Closing the form is not enough: a draft nobody touched must cause no change at all, or the
  // offered mini-sets could replace the 10 reps.
  expect(onStored).not.toHaveBeenCalled();
});

it('keeps mini-sets that could not be applied when another set is added', async () => {
  render(<Host before={{ isRestPause: true }} onStored={vi.fn()} />, withCache());
  await userEvent.click(screen.getByRole('button', { name: 'Minisätze festlegen' }));
  await userEvent.type(
    screen.getByRole('textbox', { name: 'Wiederholungen in Minisatz 1' }),
    'acht',
  );
  // The click first takes the focus out of the form, which tries to apply "acht" and is refused;
  // adding the row then folds the form.
  await userEvent.click(screen.getByRole('button', { name: 'Satz hinzufügen' }));
  await userEvent.click(screen.getByRole('button', { name: 'Minisätze noch nicht übernommen' }));
  expect(screen.getByRole('textbox', { name: 'Wiederholungen in Minisatz 1' })).toHaveValue('acht');
  expect(Object.keys(unsavedTexts())).toEqual(['acht']);
});

it('takes the mini-sets of a set that was changed while they were open', async () => {
  let stored: SetPrescription | undefined;
  render(<Host before={{ isRestPause: true }} onStored={(set) => (stored = set)} />, withCache());
  await userEvent.click(screen.getByRole('button', { name: 'Minisätze festlegen' }));
  await userEvent.type(screen.getByRole('textbox', { name: 'Notiz zu Zeile 1' }), 'Eng');
  // 3 × 4 = 12 reps. The note was stored after the form had opened, so applying must build on the
  // newer set or lose "Eng".
  for (const number of [1, 2, 3]) {
    const cell = screen.getByRole('textbox', { name: `Wiederholungen in Minisatz ${number}` });
    await userEvent.type(cell, '4');
  }
  await userEvent.click(document.body);
  expect(stored).toMatchObject({ notes: 'Eng', reps: 12 });
});

it('lets only the mini-sets say how many reps a rest-pause set has', async () => {
  const rest_pause_config = { rest_seconds: 20, target_reps: [5, 4, 3] };
  let stored: SetPrescription | undefined;
  // A dropset that still carries a rest-pause config. Changing its type makes the config count
  // again, and 5 + 4 + 3 = 12 replaces the 20.
  const before = { reps: 20, isDropset: true, extras: { rest_pause_config } };
  render(<Host before={before} onStored={(set) => (stored = set)} />, withCache());
  await userEvent.click(screen.getByRole('combobox', { name: 'Satz 1: Art' }));
  await userEvent.click(screen.getByRole('option', { name: 'Rest-Pause' }));
  expect(stored).toMatchObject({ reps: 12 });
  const cell = screen.getAllByRole('textbox')[CELLS.reps];
  await userEvent.type(cell ?? document.body, '9');
  expect(cell).toHaveValue('12');
  expect(stored).toMatchObject({ reps: 12 });
});

it('keeps the emptied column of a target that is looked up in another window', async () => {
  render(<Host before={{ weightKg: 60 }} onStored={vi.fn()} />, withCache());
  const weight = screen.getByRole('textbox', { name: /Gewicht/ });
  // The schema has no weight, so the column exists only through the stored 60. Once that is
  // cleared, only the focus keeps it.
  await userEvent.clear(weight);
  // It remains the page's active element.
  fireEvent.blur(weight);
  expect(weight).toBeVisible();
  // This blur really moves the focus away, unlike the bare event before it, so the column may now
  // go.
  act(() => weight.blur());
  expect(weight).not.toBeInTheDocument();
});
