import { fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { ScheduledTimesField } from './scheduled-times-field';

function Field() {
  const [times, setTimes] = useState<readonly string[]>([]);
  return <ScheduledTimesField value={times} onChange={setTimes} />;
}

it('adds each time behind the others, where it is then set', () => {
  render(<Field />);
  const fields = () => screen.queryAllByLabelText<HTMLInputElement>(/^Erinnerungszeit \d/);
  for (const value of ['08:00', '14:00', '20:00']) {
    fireEvent.click(screen.getByRole('button', { name: 'Erinnerungszeit hinzufügen' }));
    const [field] = fields().slice(-1);
    if (!field) throw new Error('No time was added');
    fireEvent.focus(field);
    fireEvent.change(field, { target: { value } });
    fireEvent.blur(field);
  }
  expect(fields().map(({ value }) => value)).toEqual(['08:00', '14:00', '20:00']);
});
