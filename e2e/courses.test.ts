/*
 * Drives the course library and a client's knowledge base panel as a signed-in trainer, and holds
 * what the screen shows against the rows of the server's database. Courses are written in the
 * library tab and handed out in the client panel, so the first test goes through both in that
 * order. The other tests start from rows they write or delete themselves, or from a refusal they
 * have set up in advance. Screen and database are in step only after a while, which is why the
 * steps wait for an element or poll instead of reading once.
 */
import { expect, it } from 'vitest';
import { choose, expectErrorToast, press } from './support/controls';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

it('writes a course with a lesson, moves it and assigns it to a group', async () => {
  const { page, server } = trainer;
  const library = await trainer.openTab({ type: 'kb-browser', title: 'Courses' });
  // Relies on the button that opens a form having the same name as the form itself. The form is
  // left open and unsent, so the caller still has to press Create or Add.
  async function start(form: string, title: string): Promise<void> {
    await press(library, form);
    await library.getByRole('form', { name: form }).getByLabel('Title').fill(title);
  }
  await press(library, 'Training verstehen');
  await start('New course', 'Mobil bleiben');
  await press(library, 'Create');
  await press(library, 'Mobil bleiben');
  await start('New module', 'Hüfte');
  await press(library, 'Add');
  await start('New lesson', 'Fünf Minuten');
  await library
    .getByLabel('Content (Markdown)')
    .fill('## Am Morgen\n\n- **langsam** kreisen\n- atmen');
  // Turning to another course while the lesson form holds text raises a question. Cancel has to
  // leave the form and its text in place, or the Create below would have nothing to send.
  await press(library, 'Sauber heben');
  await press(page.getByRole('alertdialog'), 'Cancel');
  await trainer.pictures('course-lesson-form');
  await press(library, 'Create');
  await press(library, 'Fünf Minuten');
  await library.getByRole('heading', { name: 'Am Morgen' }).waitFor();
  const courses = library.getByRole('region', { name: 'Courses' }).getByRole('listitem');
  // The new course stands last. One step up brings it to index 1, which counts from zero and is
  // thus the second of three.
  await press(courses.last(), 'Move up');
  await courses.nth(1).getByText('Mobil bleiben').waitFor();
  await trainer.pictures('course-library');

  const panel = await trainer.openClientPanel('Felix Seidel', 'knowledgeBase');
  const { database } = server;
  // The group is looked up through a membership of this client, so that the assignment is sure to
  // concern him and to show up in the panel that is open.
  const [membership] = database.find(
    'client_group_memberships',
    (row) => row.client_id === trainer.idOf('Felix Seidel'),
  );
  await press(panel, 'Assign to a group');
  await choose(
    panel.getByLabel('Group', { exact: true }),
    String(database.get('client_groups', membership?.group_id)?.name),
  );
  await choose(panel.getByLabel('Course', { exact: true }), 'Mobil bleiben');
  // Read before Assign is pressed, while the form still shows it. parseInt stops at the first
  // character that is no digit, so "7 of your clients" gives 7.
  const members = Number.parseInt(await panel.getByText(/\d+ of your clients/).innerText(), 10);
  await trainer.pictures('course-group');
  await press(panel, 'Assign');
  // The s flag lets the dot match line breaks between the title and "Private". The course has a
  // single lesson and nobody has read it, hence 0/1 and 0%.
  await panel
    .getByRole('listitem')
    .filter({ hasText: /Mobil bleiben.*Private/s })
    .getByText('0/1 · 0%')
    .waitFor();
  // Finds the assignments by the title of their course, over all clients. There must be one row
  // for each member counted above, and the poll allows for rows that arrive later than the entry
  // in the panel.
  const assigned = () =>
    database.find(
      'kb_assignments',
      (row) => database.get('kb_courses', row.course_id)?.title === 'Mobil bleiben',
    );
  await expect.poll(assigned).toHaveLength(members);
});

it('rolls back an assignment that the server refuses, with one toast', async () => {
  const panel = await trainer.openClientPanel('Aylin', 'knowledgeBase');
  // The refusal has to be in place before Assign is pressed, as it is meant for the next
  // assignment that arrives.
  trainer.server.mutations.next('kb_assignments', { code: 'permission_denied', message: 'No' });
  await press(panel, 'Assign course');
  await press(panel, 'Ernährung im Alltag');
  await expectErrorToast(trainer.page, () => press(panel, 'Assign'), /refused.* Aylin Krämer/);
  await panel.getByRole('listitem').filter({ hasText: 'Eiweiß' }).waitFor({ state: 'detached' });
  await trainer.pictures('course-assignments');
});

it('assigns a course whose category was deleted', async () => {
  const { database, companyId } = trainer.server;
  const course = { company_id: companyId, title: 'Ohne Regal', is_public: true, sort_order: 0 };
  // No category has this fresh id, so the course points to one that does not exist, as it would
  // after a deletion.
  database.write('kb_courses', { ...course, category_id: crypto.randomUUID() });
  const panel = await trainer.openClientPanel('Felix Seidel', 'knowledgeBase');
  await press(panel, 'Assign course');
  await press(panel, 'Without a category');
  await trainer.pictures('course-without-category');
  await press(panel, 'Assign');
  await panel.getByRole('listitem').filter({ hasText: 'Ohne Regal' }).waitFor();
});

it('keeps a lesson draft when its tab is closed, and when its lesson or course is deleted elsewhere', async () => {
  const { page, server } = trainer;
  const library = await trainer.openTab({ type: 'kb-browser', title: 'Courses' });
  await press(library, 'Training verstehen');
  await press(library, 'Sauber heben');
  // Goes from the lesson's button to the element around it, so that "Edit lesson" or "Move up" is
  // looked for beside this one lesson.
  const rowOf = (name: string) => library.getByRole('button', { name }).locator('..');
  await press(rowOf('Warum Technik zählt'), 'Edit lesson');
  const content = library.getByLabel('Content (Markdown)');
  await content.fill('Halb fertig');
  await page.keyboard.press('Control+w');
  const question = page.getByRole('alertdialog', { name: 'Unsaved changes' });
  await question.getByRole('button', { name: 'Copy' }).waitFor();
  await trainer.pictures('course-draft-held');
  // Escape dismisses the question without an answer. Tab and draft must both outlive it, because
  // the rest of the test works on them.
  await page.keyboard.press('Escape');

  // The row is kept in a variable, since its module_id is still needed after the deletion. The
  // module is looked up in the same way before it goes, as it leads to the course.
  const [lesson] = server.database.find('kb_lessons', (row) => row.title === 'Warum Technik zählt');
  server.database.delete('kb_lessons', String(lesson?.id));
  // Its sibling has become the first of the module.
  const sibling = rowOf('Atmung und Spannung');
  await sibling.getByRole('button', { name: 'Move up', disabled: true }).waitFor();
  const [module] = server.database.find('kb_modules', ({ id }) => id === lesson?.module_id);
  server.database.delete('kb_modules', String(module?.id));
  server.database.delete('kb_courses', String(module?.course_id));
  // It stays below the courses that are left.
  const courses = library.getByRole('region', { name: 'Courses' }).getByRole('listitem');
  await courses.last().filter({ hasText: 'Sauber heben' }).waitFor();
  expect(await content.inputValue()).toBe('Halb fertig');
  // Saving must end in an alert, since the lesson no longer exists. Only Cancel gives up the
  // draft, and with it goes the deleted course that was still listed for its sake.
  await press(library, 'Save');
  await library.getByRole('alert').waitFor();
  await press(library, 'Cancel');
  await library.getByText('Choose a course.').waitFor();
});
