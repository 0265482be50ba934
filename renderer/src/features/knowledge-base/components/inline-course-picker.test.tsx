/*
 * Renders the picker against a stubbed page bridge, whose reads answer with one category and two
 * courses, and then clicks the category chip. The answer to the filtered read is the part that a
 * test chooses, a page of courses or a failure.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { InlineCoursePicker } from './inline-course-picker';

signedIn();
beforeAll(() => showLanguage('en'));

const CATEGORY = { id: 'sleep', title: 'Sleep' };
const COURSES = ['Naps', 'Nights'].map((title) => ({
  id: title,
  title,
  category_id: CATEGORY.id,
}));

function open(ofCategory: object) {
  const page = (items: readonly object[]) => ok({ items, total: items.length });
  // Any table but the categories is answered by its filters: without one come both courses, with
  // one the answer that the test passed to open.
  const read = async (table: string, { filters = [] }: { filters?: readonly object[] }) => {
    if (table === 'kbCategories') return page([CATEGORY]);
    return filters.length > 0 ? ofCategory : page(COURSES);
  };
  stubBridge();
  vi.stubGlobal('api', {
    entity: (table: string) => ({ getPageAdvanced: (query: object) => read(table, query) }),
  });
  const picker = (
    <InlineCoursePicker clientUserId="kim" excludeCourseIds={['Naps']} onClose={() => {}} />
  );
  render(picker, withCache());
}

it('offers the courses of a category that the client lacks', async () => {
  open(ok({ items: COURSES, total: COURSES.length }));
  fireEvent.click(await screen.findByText('Sleep'));
  await screen.findByText('Nights');
  // The stubbed rows have no is_public, which counts as unpublished. The query throws on a second
  // match, so it also fails if Naps were listed too.
  screen.getByText(/Not published to clients yet/);
  expect(screen.queryByText('Naps')).toBeNull();
});

it("says that a category's courses could not be loaded", async () => {
  open({ success: false, error: 'No', status: 400 });
  fireEvent.click(await screen.findByText('Sleep'));
  await screen.findByText('Try again');
});
