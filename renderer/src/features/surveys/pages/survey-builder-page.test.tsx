/*
 * Runs the survey builder page against a stubbed entity API and looks at what is saved, shown or
 * focused. It covers renaming together with the heading, questionnaires deleted before or during
 * editing, adding a question by a double click, and the warnings above public links. Where a test
 * changes the stored row, the stub reads the variable anew on each call, so the next fetch sees
 * the change.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { refuseStrayPresses } from '@/lib/input/double-click';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { SurveyBuilderPage } from './survey-builder-page';

signedIn();

// The heading follows the name if both matched before typing, and copy endings on the name do not
// count as a difference. In the third case the name passes through "Month", which happens to equal
// the heading, and the heading must still stay as it was.
it.each([
  ['Weekly', 'Weekly', 'Monthly'],
  ['Weekly (Copy) (copy)', 'Weekly', 'Monthly'],
  ['Weekly', 'Month', 'Month'],
])('renames %s, headed "%s", and heads it "%s"', async (name, title, heading) => {
  const configuration = { version: '1', id: 'f', title, pages: [{ id: 'p', elements: [] }] };
  let row: object = { id: 's', name, configuration };
  // Merges the saved columns into the row, so that at the end the row itself shows what was
  // written.
  const entity = {
    get: async () => ({ success: true, data: row }),
    update: async (_id: string, columns: object) => {
      row = { ...row, ...columns };
      return { success: true, data: row };
    },
  };
  stubBridge({});
  vi.stubGlobal('api', { entity: () => entity });
  render(<SurveyBuilderPage params={{ surveyId: 's' }} />, withCache());
  // The heading's own field comes later.
  const [field = document.body] = await screen.findAllByDisplayValue(name);
  // Has to come before the changes: on focus the page decides whether the heading goes along.
  fireEvent.focus(field);
  for (const value of ['', 'Month', 'Monthly']) fireEvent.change(field, { target: { value } });
  // Writes the pending draft at once, so the test need not wait for the save to come due.
  await act(() => flushPendingEditorWrite('s'));
  expect(row).toMatchObject({ name: 'Monthly', configuration: { title: heading } });
});

it.each([
  ['a template', null, 1],
  ['a questionnaire of a client', 'c', 0],
])(
  'leads from %s that was deleted to the list only if it is there',
  async (_, client_contract_id, hints) => {
    // The direct read below finds nothing, while the paged read still yields this row. Its
    // contract decides about the hint: null makes it a template, which the list shows.
    const row = { id: 's', client_contract_id, deleted_at: '2026-03-01T08:00:00Z' };
    const entity = {
      get: async () => ({ success: true, data: null }),
      getPageAdvanced: async () => ({ success: true, data: { items: [row], total: 1 } }),
    };
    stubBridge({});
    vi.stubGlobal('api', { entity: () => entity });
    const { cache, wrapper } = withCache();
    render(<SurveyBuilderPage params={{ surveyId: 's' }} />, { wrapper });
    await screen.findByText(/existiert nicht mehr/);
    // Without waiting for every fetch to end, the case that expects no hint would pass before the
    // row had even arrived.
    await vi.waitFor(() => expect(cache.isFetching()).toBe(0));
    expect(screen.queryAllByText(/in der Liste/)).toHaveLength(hints);
  },
);

it('keeps what is typed into a questionnaire that a colleague deletes meanwhile', async () => {
  const configuration = { version: '1', id: 'f', pages: [{ id: 'p', elements: [] }] };
  let row: object | null = { id: 's', name: 'Weekly', configuration };
  stubBridge({});
  vi.stubGlobal('api', { entity: () => ({ get: async () => ({ success: true, data: row }) }) });
  const { cache, wrapper } = withCache();
  render(<SurveyBuilderPage params={{ surveyId: 's' }} />, { wrapper });
  const [field = document.body] = await screen.findAllByDisplayValue('Weekly');
  fireEvent.change(field, { target: { value: 'Half a thought' } });
  // The order matters: the text is typed while the row still exists, and only the refetch set off
  // by the invalidation reports it as gone.
  row = null;
  await act(() => cache.invalidateQueries());
  await screen.findByText(i18n.t('editorNotice.deleted'));
  expect(field).toHaveValue('Half a thought');
});

it('adds one question by a double click, and leaves the focus in its text', async () => {
  const configuration = { version: '1', id: 'f', pages: [{ id: 'p', elements: [] }] };
  const row = { id: 's', name: 'Weekly', configuration };
  stubBridge({});
  vi.stubGlobal('api', { entity: () => ({ get: async () => ({ success: true, data: row }) }) });
  // Installs the guard against second presses, which the last expectation depends on.
  refuseStrayPresses();
  render(<SurveyBuilderPage params={{ surveyId: 's' }} />, withCache());
  const add = await screen.findByRole('button', { name: i18n.t('surveys.builder.toolbox.text') });
  fireEvent.mouseDown(add, { detail: 1 });
  fireEvent.click(add, { detail: 1 });
  // The focus is already in the new question after the first click, before the second press of the
  // double click comes.
  expect(screen.getByLabelText(i18n.t('surveys.builder.question'))).toHaveFocus();
  // The list has grown: what is under the pointer now would take the focus.
  expect(fireEvent.mouseDown(document.body, { detail: 2 })).toBe(false);
});

it('says above the links of a form what strangers miss in it, since whenever that was added', async () => {
  // One element for each of the two warnings: the video is left empty for strangers, and the file
  // question cannot be answered by them. The second warning names the question by its title.
  const elements = [
    { type: 'content_video', name: 'hello', metadata: { content: { mediaItemId: 'm' } } },
    { type: 'file', name: 'scan', title: 'Your X-ray' },
  ];
  const configuration = { version: '1', id: 'f', pages: [{ id: 'p', elements }] };
  const row = { id: 's', name: 'Intake', is_active: true, configuration };
  const link = { id: 'l', label: 'Poster', is_active: true, submission_count: 0 };
  stubBridge({
    intakeListLinks: async () => ok([link]),
    fetchMedia: async () => ok('media-cache://m'),
  });
  vi.stubGlobal('api', { entity: () => ({ get: async () => ok(row) }) });
  render(<SurveyBuilderPage params={{ surveyId: 's' }} />, withCache());
  await screen.findByText('Poster');
  screen.getByText(/Videos und PDF-Dateien .* leer/);
  screen.getByText(/nimmt keine Dateien an.*„Your X-ray“/);
});
