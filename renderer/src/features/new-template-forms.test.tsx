/*
 * Runs one scenario against three forms for a new template: Escape is ignored while the first text
 * field holds text and closes the form once it is empty.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { CreateTemplateForm as NutritionForm } from './nutrition/components/create-template-form';
import { CreateTemplateDialog } from './supplements/components/create-template-dialog';
import { CreateTemplateForm as WorkoutForm } from './workouts/components/create-template-form';

const onClose = vi.fn();

it.each([
  ['workout', <WorkoutForm key="w" onSubmit={vi.fn()} onCancel={onClose} />],
  ['nutrition', <NutritionForm key="n" onSubmit={vi.fn()} onClose={onClose} />],
  ['supplement', <CreateTemplateDialog key="s" onSubmit={vi.fn()} onClose={onClose} />],
])(
  'Escape closes the empty form of a new %s template, but takes no typed text away',
  async (_, form) => {
    // The mock is shared by the table's rows, so earlier calls would spoil the count.
    onClose.mockClear();
    render(form);
    const [name] = screen.getAllByRole('textbox');
    name?.focus();
    await userEvent.keyboard('Winter{Escape}');
    expect(onClose).not.toHaveBeenCalled();
    // Six backspaces for the six letters of "Winter"; with fewer, text would remain.
    await userEvent.keyboard('{Backspace>6/}{Escape}');
    expect(onClose).toHaveBeenCalledOnce();
  },
);
