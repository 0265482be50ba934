/*
 * Checks the properties panel of a question by typing and clicking in it and then reading the
 * question that results. Builder holds that question in state, sets it beside the fixed question
 * TAKEN on one page, and copies it on each render to the module variable edited, where the tests
 * look. The cases cover the answer key, the stored values of choices as against their texts, and
 * the scale of a rating that is tied to a metric.
 */
import type { FormSchema, Question } from '@shared/surveys/form-schema';
import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { withCache } from '@/test/with-cache';
import { createEmptyFormSchema } from '../../lib/form-factories';
import { choiceLabel } from '../../lib/question-values';
import { QuestionProperties } from './question-properties';

/**
 * Occupies the key "age" on the same page, so that the first test has a key to run into.
 */
const TAKEN: Question = { type: 'text', name: 'age' };
const uploads = { isUploading: false, error: null } as never;
let edited: Question;

/**
 * An edit arrives as a function of the question, which is just what a React state updater is, so
 * setQuestion applies edits made in a row to the latest question.
 */
function Builder({ initial }: { initial: Question }) {
  const [question, setQuestion] = useState(initial);
  edited = question;
  const schema: FormSchema = {
    ...createEmptyFormSchema('form'),
    pages: [{ elements: [TAKEN, question] }],
  };
  const props = { schema, question, uploads, isNew: false, onClose() {} };
  return <QuestionProperties {...props} onEdit={(edit) => setQuestion(edit)} />;
}

it('takes over an answer key while it is typed, and never half a refused one', () => {
  render(<Builder initial={{ type: 'text', name: 'old' }} />, withCache());
  // fireEvent flushes the render before it returns, so edited is up to date after each keystroke.
  // "age" is taken, so the name falls back to "old" from before the typing, not to "ag" from the
  // keystroke before.
  const names = ['ag', 'age', 'age2'].map((value) => {
    fireEvent.change(screen.getByLabelText('Antwortschlüssel'), { target: { value } });
    return edited.name;
  });
  expect(names).toEqual(['ag', 'old', 'age2']);
});

it('gives each choice a value for ever, which says what was picked', () => {
  const choices = [
    { value: 'option_1', text: 'Good' },
    { value: 'option_2', text: 'Bad' },
    { value: 'option_3', text: 'Mixed' },
  ];
  render(<Builder initial={{ type: 'radio', name: 'mood', choices }} />, withCache());
  // Plays one whole visit to a label: focus, one change per typed text, blur. Positions count from
  // 1.
  function name(position: number, ...typed: string[]) {
    const label = screen.getAllByRole('textbox', { name: /^Text \d/ })[position - 1];
    if (!label) throw new Error(`There is no choice ${position}`);
    fireEvent.focus(label);
    for (const value of typed) fireEvent.change(label, { target: { value } });
    fireEvent.blur(label);
  }
  fireEvent.click(screen.getAllByRole('button', { name: 'Entfernen' })[2] as HTMLElement);
  fireEvent.click(screen.getByRole('button', { name: 'Antwort hinzufügen' }));
  // Had the added choice been given option_3 again, old answers with that value would now be shown
  // under its text.
  expect(choiceLabel(edited, 'option_3')).toBe('option_3');
  name(1, 'Great');
  // The added choice takes its value from the first label it is left with, passing through an
  // empty text on the way. The next visit changes the text to "Awful" and leaves "Terrible"
  // stored.
  name(3, 'Terr', '', 'Terrible');
  name(3, 'Awful');
  expect(edited.choices).toEqual([
    { value: 'option_1', text: 'Great' },
    { value: 'option_2', text: 'Bad' },
    { value: 'Terrible', text: 'Awful' },
  ]);
});

it('goes on to the next label by Tab, not to what is stored for this one', async () => {
  const choices = [1, 2].map((n) => ({ value: `option_${n}`, text: `Option ${n}` }));
  render(<Builder initial={{ type: 'radio', name: 'pain', choices }} />, withCache());
  // A triple click selects the old text, so that "Yes" replaces "Option 1" instead of being
  // appended.
  await userEvent.tripleClick(screen.getByRole('textbox', { name: 'Text 1' }));
  await userEvent.keyboard('Yes{Tab}No{Tab}Maybe');
  expect(edited.choices).toEqual(['Yes', 'No'].map((text) => ({ value: text, text })));
});

it('stores for a label what it says, also once two choices have changed places', () => {
  const choices = ['Yes', 'No', 'Not sure'].map((text) => ({ value: text, text }));
  render(<Builder initial={{ type: 'radio', name: 'pain', choices }} />, withCache());
  const relabel = (position: number, ...typed: string[]) => {
    const label = screen.getByRole('textbox', { name: `Text ${position}` });
    fireEvent.focus(label);
    for (const value of typed) fireEvent.change(label, { target: { value } });
  };
  // On its way to "Not really" the label reads "No", which is the second choice's value. No stored
  // value may change or collide because of that.
  relabel(1, 'No', 'Not really');
  expect(edited.choices?.map(({ value }) => value)).toEqual(['Yes', 'No', 'Not sure']);
  relabel(1, 'N', 'No');
  relabel(2, 'Y', 'Yes');
  expect(edited.choices?.slice(0, 2)).toEqual([
    { value: 'No', text: 'No' },
    { value: 'Yes', text: 'Yes' },
  ]);
});

it('leaves each choice its value when a colleague removes one beside the text that is edited', () => {
  const choices = ['Good', 'Fair', 'Bad'].map((text) => ({ value: text, text }));
  render(<Builder initial={{ type: 'radio', name: 'mood', choices }} />, withCache());
  const label = screen.getByRole('textbox', { name: 'Text 2' });
  fireEvent.focus(label);
  fireEvent.click(screen.getAllByRole('button', { name: 'Entfernen' })[0] as HTMLElement);
  // The held input still stands second, but "Bad" has moved up into that place. The text must land
  // on that choice, whose value stays "Bad".
  fireEvent.change(label, { target: { value: 'Bad today' } });
  expect(edited.choices).toEqual([
    { value: 'Fair', text: 'Fair' },
    { value: 'Bad', text: 'Bad today' },
  ]);
});

it('asks for a measurement on the scale of its metric, and warns of another one', async () => {
  const metadata = { progressTracking: { enabled: true, metricKey: 'energy_level' } };
  render(<Builder initial={{ type: 'rating', name: 'energy', metadata }} />, withCache());
  // getByText throws when nothing matches, so this line is itself a check of the scale before a
  // metric is picked.
  screen.getByText(/von 1 bis 5/);
  await userEvent.click(screen.getByRole('combobox', { name: 'Messwert' }));
  await userEvent.click(screen.getByRole('option', { name: /^Motivation/ }));
  expect(edited).toMatchObject({ rateMin: 1, rateMax: 10 });
  expect(screen.queryByRole('alert')).toBeNull();
});
