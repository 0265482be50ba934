import { act, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { type UseFormReturn, useForm } from 'react-hook-form';
import { describe, expect, it, vi } from 'vitest';
import { CustomSelect } from './custom-select';
import { Dialog } from './dialog';
import { InlineSelect } from './inline-select';
import { SearchableSelect } from './searchable-select';
import { Select } from './select';

const MEALS = [
  { value: 'b', label: 'Breakfast' },
  { value: 'l', label: 'Lunch' },
  { value: 'd', label: 'Dinner', title: 'late' },
];

const trigger = () => screen.getByRole('combobox');
const isOpen = () => screen.queryByRole('listbox') !== null;
const pick = async (name: string) => {
  await userEvent.click(trigger());
  await userEvent.click(screen.getByRole('option', { name }));
};

type Form = UseFormReturn<{ meal: string }>;

function FormPage({ Control, onForm }: { Control: typeof Select; onForm: (form: Form) => void }) {
  const form = useForm({ defaultValues: { meal: 'b' } });
  // Watching re-renders the page after every pick, and that registers the field again.
  form.watch('meal');
  onForm(form);
  return <Control options={MEALS} {...form.register('meal')} />;
}

describe.each([
  ['Select', Select],
  ['InlineSelect', InlineSelect],
])('%s in a form', (_, Control) => {
  function mount(): Form {
    const forms: Form[] = [];
    render(<FormPage Control={Control} onForm={(form) => forms.push(form)} />);
    const [form] = forms;
    if (!form) throw new Error('Not drawn');
    return form;
  }

  it('sets the value of the form, keeps it, and follows a reset', async () => {
    const form = mount();
    expect(trigger()).toHaveTextContent('Breakfast');
    await pick('Dinner');
    expect(form.getValues('meal')).toBe('d');
    expect(trigger()).toHaveTextContent('Dinner');
    act(() => form.reset({ meal: 'l' }));
    expect(trigger()).toHaveTextContent('Lunch');
  });

  it('counts as touched when it is left, not when its list is', async () => {
    const form = mount();
    await pick('Dinner');
    expect(form.getFieldState('meal').isTouched).toBe(false);
    await userEvent.tab();
    expect(form.getFieldState('meal').isTouched).toBe(true);
    expect(form.getValues('meal')).toBe('d');
  });
});

describe('Select', () => {
  it('shows what its caller says, also when the caller refuses a pick', async () => {
    const onChange = vi.fn();
    render(<Select options={MEALS} value="b" name="meal" onChange={onChange} />);
    await pick('Lunch');
    expect(onChange.mock.calls[0]?.[0]).toMatchObject({
      target: { value: 'l', name: 'meal', type: 'select-one' },
    });
    expect(trigger()).toHaveTextContent('Breakfast');
  });

  it('is named by its label, as is its list, and describes its error', async () => {
    render(<Select options={MEALS} label="Meal" hint="any" error="Choose one" placeholder="…" />);
    expect(screen.getByRole('combobox', { name: 'Meal' })).toHaveAccessibleDescription(
      'Choose one',
    );
    expect(trigger()).toHaveTextContent('…');
    await userEvent.click(trigger());
    expect(screen.getByRole('listbox', { name: 'Meal' })).toBeVisible();
  });

  it.each([
    ['{ArrowDown}{ArrowDown}{Enter}', 'Lunch'],
    ['{Enter}{End}{Enter}', 'Dinner'],
    [' {ArrowDown} ', 'Lunch'],
    ['di{Enter}', 'Dinner'],
    ['{ArrowDown}{ArrowDown}{Tab}', 'Lunch'],
    ['{ArrowDown}{ArrowDown}{Escape}', 'Breakfast'],
  ])('works by keyboard: %s leads to %s', async (keys, label) => {
    render(<Select options={MEALS} defaultValue="b" />);
    trigger().focus();
    await userEvent.keyboard(keys);
    expect(isOpen()).toBe(false);
    expect(trigger()).toHaveTextContent(label);
  });

  it('takes a space for a part of the label that is being typed', async () => {
    const options = ['Body fat', 'Body weight'].map((label) => ({ value: label, label }));
    render(<Select options={options} />);
    await userEvent.tab();
    await userEvent.keyboard('body w{Enter}');
    expect(trigger()).toHaveTextContent('Body weight');
  });

  it('does not open while disabled, nor stay open', async () => {
    const { rerender } = render(<Select options={MEALS} disabled />);
    await userEvent.click(trigger());
    expect(isOpen()).toBe(false);
    rerender(<Select options={MEALS} />);
    await userEvent.click(trigger());
    rerender(<Select options={MEALS} disabled />);
    expect(isOpen()).toBe(false);
  });

  it('closes its list alone: by Escape or a press beside it, not the dialog around it', async () => {
    const onClose = vi.fn();
    render(
      <Dialog open onClose={onClose} title="Plan">
        <p>text</p>
        <Select options={MEALS} />
      </Dialog>,
    );
    await userEvent.click(trigger());
    await userEvent.keyboard('{Escape}');
    expect(isOpen()).toBe(false);
    await userEvent.click(trigger());
    await userEvent.click(screen.getByText('text'));
    expect(isOpen()).toBe(false);
    await pick('Lunch');
    expect(onClose).not.toHaveBeenCalled();
    await userEvent.keyboard('{Escape}');
    expect(onClose).toHaveBeenCalledOnce();
  });
});

it('CustomSelect emits the bare value', async () => {
  const onChange = vi.fn();
  render(<CustomSelect options={MEALS} value="b" onChange={onChange} />);
  await pick('Dinner');
  expect(onChange).toHaveBeenCalledWith('d');
});

const TRIGGERS = [
  { value: 'idle', label: 'No workout', group: 'training' },
  { value: 'ends', label: 'Contract ends', group: 'contract' },
  { value: 'paid', label: 'Last payment', group: 'contract', hint: 'not yet', disabled: true },
];
const GROUPS = [
  { key: 'training', label: 'Training' },
  { key: 'contract', label: 'Contract' },
];

function TriggerPage() {
  const [value, setValue] = useState('');
  return (
    <SearchableSelect
      label="Trigger"
      options={TRIGGERS}
      groups={GROUPS}
      value={value}
      onChange={setValue}
    />
  );
}

describe('SearchableSelect', () => {
  it('filters while typing, picks by Enter and restores the focus', async () => {
    render(<TriggerPage />);
    await userEvent.click(screen.getByRole('combobox', { name: 'Trigger' }));
    await userEvent.keyboard('ENDS ');
    const list = screen.getByRole('listbox');
    expect(within(list).getAllByRole('option')).toHaveLength(1);
    expect(within(list).queryByText('Training')).toBeNull();
    await userEvent.keyboard('{Enter}');
    expect(isOpen()).toBe(false);
    expect(trigger()).toHaveTextContent('Contract ends');
    expect(trigger()).toHaveFocus();
  });

  it('leads to the first entry found, also when the chosen one is among them', async () => {
    render(<TriggerPage />);
    await userEvent.click(trigger());
    await userEvent.click(screen.getByRole('option', { name: 'Contract ends' }));
    await userEvent.keyboard('{ArrowDown}n{Enter}');
    expect(trigger()).toHaveTextContent('No workout');
  });

  it('shows what can not be picked, and does not pick it', async () => {
    render(<TriggerPage />);
    await userEvent.click(screen.getByRole('combobox', { name: 'Trigger' }));
    await userEvent.click(screen.getByRole('option', { name: /Last payment/ }));
    expect(isOpen()).toBe(true);
    await userEvent.keyboard('payment{Enter}');
    expect(isOpen()).toBe(true);
  });
});
