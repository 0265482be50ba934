/*
 * Checks small parts of a page through what a user sees: pagination, panel and page headings, the
 * warning of duplicates and the metric picker. Each test renders its part with fixed props and
 * mocks for the callbacks, then reads roles, names and text. The expected texts are English, so
 * the language is set before each test.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { DuplicateWarning } from './duplicate-warning';
import { MetricKeyCombobox } from './metric-key-combobox';
import { PageHeader } from './page-header';
import { PageNavigation } from './page-navigation';
import { PanelHeader } from './panel-header';

beforeEach(() => showLanguage('en'));

/**
 * Builds the paging state by hand with 50 entries a page. The mock doesn't turn the page, so
 * `pageIndex` stays what was passed in.
 */
function navigate(total: number, pageIndex: number, isFetching = false) {
  const setPageIndex = vi.fn();
  const canPrevious = pageIndex > 0;
  // Index 1 of 51 entries: 2 * 50 is not below 51, so there is no next page. Of 205 there is one.
  const canNext = (pageIndex + 1) * 50 < total;
  const paging = { total, pageIndex, pageSize: 50, isFetching, canPrevious, canNext, setPageIndex };
  return { setPageIndex, ...render(<PageNavigation paging={paging} />) };
}

// `moves` lists the page indexes asked for by one click on Previous and then one on Next, both
// counted from index 1. A click that must do nothing leaves no entry.
it.each([
  { list: 'on its last page', total: 51, range: '51–51 of 51', moves: [0] },
  { list: 'in its middle', total: 205, range: '51–100 of 205', moves: [0, 2] },
  { list: 'while it reads', total: 205, reads: true, range: '51–100 of 205', moves: [] },
])('pages through a list $list', async ({ total, reads, range, moves }) => {
  const { setPageIndex } = navigate(total, 1, reads);
  expect(screen.getByRole('navigation', { name: 'Pages' })).toHaveTextContent(range);
  await userEvent.click(screen.getByRole('button', { name: 'Previous' }));
  await userEvent.click(screen.getByRole('button', { name: 'Next' }));
  // Each call has a single argument, so flattening the calls gives the plain list of indexes.
  expect(setPageIndex.mock.calls.flat()).toEqual(moves);
});

// Index 1 of 205 has a next page, so loading alone is what turns the button off here.
it('keeps the focus while a page is loading, so that the next key turns the next page', () => {
  navigate(205, 1, true);
  const next = screen.getByRole('button', { name: 'Next' });
  next.focus();
  expect(next).toHaveFocus();
  expect(next).toHaveAttribute('aria-disabled', 'true');
});

// Exactly 50 entries still fit; 51 are the first to need a second page.
it('needs no pagination for a list that fits on one page', () => {
  expect(navigate(50, 0).container).toBeEmptyDOMElement();
});

// Zero is a count and is shown; only a missing count leaves the place empty. Title and count are
// separate elements, hence no space between them in the text.
it.each([
  [undefined, 'Notes'],
  [0, 'Notes0 items'],
  [1, 'Notes1 item'],
  [2, 'Notes2 items'],
])('counts %s in a panel', (count, text) => {
  // The spread leaves the prop out altogether instead of passing `undefined`.
  const { container } = render(
    <PanelHeader title="Notes" {...(count !== undefined && { count })} />,
  );
  expect(container.textContent).toBe(text);
});

it('keeps the outline of a page that is inside another', () => {
  render(
    <>
      <PageHeader title="Client" />
      <PageHeader title="Plan" embedded />
    </>,
  );
  expect(screen.getByRole('heading', { level: 1 })).toHaveTextContent('Client');
  expect(screen.getByRole('heading', { level: 2 })).toHaveTextContent('Plan');
});

it('warns of likely duplicates and returns the chosen row', async () => {
  const entity = { id: 'e1' };
  // The similarities lie on both sides of a half, so 0.956 must read 96% and 0.944 must read 94%.
  const result = {
    hasPotentialDuplicates: true,
    matches: [
      { entity, similarity: 0.956, matchedField: 'name', matchedValue: 'Hanna Pohl' },
      { entity, similarity: 0.944, matchedField: 'email', matchedValue: 'h@mail.test' },
      { entity, similarity: 0.9, matchedField: 'phone' as 'name', matchedValue: '123' },
    ],
  } as const;
  const onSelect = vi.fn();
  const { container, rerender } = render(
    <DuplicateWarning result={result} entityLabel="Clients" onSelect={onSelect} />,
  );
  expect(screen.getByRole('status')).toHaveTextContent('Clients: 3 similar entries');
  expect(screen.getAllByRole('listitem').map((line) => line.textContent)).toEqual([
    'Hanna Pohl96% by name',
    'h@mail.test94% by e-mail',
    '12390% by phone',
  ]);
  expect(screen.queryByRole('button', { name: 'Dismiss' })).toBeNull();
  await userEvent.click(screen.getByRole('button', { name: 'Hanna Pohl' }));
  // The callback gets the entity itself, not the match around it.
  expect(onSelect).toHaveBeenCalledWith(entity);

  // The same container must become empty once the result has no matches.
  rerender(
    <DuplicateWarning
      result={{ hasPotentialDuplicates: false, matches: [] }}
      entityLabel="Clients"
    />,
  );
  expect(container).toBeEmptyDOMElement();
});

// The stored `daily_steps` is shown by its name, while a pick reports the key `flights_climbed`.
it('finds a metric by name and knows a stored key in any spelling', async () => {
  const onChange = vi.fn();
  render(<MetricKeyCombobox aria-label="Metric" value="daily_steps" onChange={onChange} />);
  const trigger = screen.getByRole('combobox', { name: 'Metric' });
  expect(trigger).toHaveTextContent('Steps');
  await userEvent.click(trigger);
  await userEvent.type(screen.getByRole('combobox', { name: 'Search' }), 'flights{Enter}');
  expect(onChange).toHaveBeenCalledWith('flights_climbed');
});

// A chosen value outside the usual offer can add an entry: with `nutrition.protein_g` stored,
// protein is found twice, otherwise once.
it.each([
  ['protein', 1, ''],
  ['protein', 2, 'nutrition.protein_g'],
  ['heart rate', 1, ''],
  ['nutrition', 0, ''],
])('offers %s %i times where "%s" was chosen before', async (name, count, value) => {
  render(<MetricKeyCombobox aria-label="Metric" value={value} onChange={vi.fn()} />);
  await userEvent.click(screen.getByRole('combobox', { name: 'Metric' }));
  await userEvent.type(screen.getByRole('combobox', { name: 'Search' }), name);
  // Matches the name from the start plus one more word, so longer names that merely contain it
  // don't count.
  const isNamed = new RegExp(`^${name}\\s*\\w+$`, 'i');
  expect(screen.queryAllByRole('option', { name: isNamed })).toHaveLength(count);
});
