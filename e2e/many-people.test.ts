/*
 * Exercises actions on several selected clients, and how a colleague who has left is still named,
 * all as the owner. The first two tests select people with `tick`, act through a dialog and check
 * whom it names, includes or leaves out. Selections outlast a search and a partly failed action,
 * so each of these tests clears its own at the end. The last test changes the database directly
 * and then follows the same name through several tabs.
 */
import { expect, it } from 'vitest';
import { button, choose, combobox, press, shownTab } from './support/controls';
import { signedInAs } from './support/workstation';

const owner = signedInAs('owner');

/**
 * Adds people to the selection by searching for each in turn, keeping those ticked before. The
 * search is emptied at the end so that the whole list is back, and the list is returned for the
 * action that follows.
 */
async function tick(...names: readonly string[]) {
  const { page } = owner;
  await press(page.getByRole('navigation').first(), 'Clients');
  const list = shownTab(page);
  for (const name of names) {
    await list.getByPlaceholder('Search').fill(name);
    await list.getByLabel(`Select ${name}`).check();
  }
  await list.getByPlaceholder('Search').fill('');
  return list;
}

it('says whose nutrition plan a template ends, and gives it to nobody twice', async () => {
  const { page } = owner;
  const names = ['Aylin Krämer', 'Felix Seidel', 'Ole Pfeiffer'];
  const list = await tick(...names);
  const dialog = page.getByRole('dialog');
  async function chooseTemplate() {
    await press(list, 'Assign a template');
    await dialog.getByText('Nutrition', { exact: true }).click();
    await choose(combobox(dialog, 'Choose a template'), 'Muskelaufbau');
  }
  await chooseTemplate();
  await dialog.getByText(names.join(', '), { exact: true }).waitFor();
  // The number in brackets is how many plans would end, and Aylin must be among those named after
  // it.
  await dialog.getByText(/^Current nutrition plan ends \(\d\): .*Aylin Krämer/).waitFor();
  await owner.pictures('many-template');
  // The dialog stays open while the language changes and has to redraw its text. English returns
  // afterwards because the next lookups use English labels.
  await owner.setLanguage('de');
  await dialog.getByText(/^Aktueller Ernährungsplan endet/).waitFor();
  await owner.setLanguage('en');
  await press(dialog, 'Assign');
  // Whichever happens first decides: the dialog closes, or it reports people as left out. The
  // result is a word, so a failure says which of the two came first.
  const seen = await Promise.race([
    dialog.waitFor({ state: 'detached' }).then(() => 'assigned'),
    dialog
      .getByText(/^Left out/)
      .waitFor()
      .then(
        () => 'left out',
        () => '',
      ),
  ]);
  expect(seen).toBe('assigned');

  await tick(...names);
  await chooseTemplate();
  // The same three people are picked again. All three now have the template, so nobody remains to
  // assign it to and the button is disabled.
  await dialog.getByText(/^Left out, on this template already \(3\)/).waitFor();
  expect(await button(dialog, 'Assign').isDisabled()).toBe(true);
  await press(dialog, 'Cancel');
  await press(list, 'Clear selection');
});

it('names those for whom an action failed, and leaves them for a second try', async () => {
  const { page, server } = owner;
  const client_id = owner.idOf('Felix');
  for (const { id } of server.database.find(
    'client_contracts',
    (row) => row.client_id === client_id,
  )) {
    server.database.write('client_contracts', { id, status: 'terminated' });
    // The terminated contract must have reached the page before the action starts, since the
    // dialog works with what the page knows.
    await expect
      .poll(() => page.evaluate(`api.entity('clientContracts').get('${id}')`))
      .toMatchObject({ data: { status: 'terminated' } });
  }
  const list = await tick('Felix Seidel', 'Ole Pfeiffer');
  await press(list, 'Change trainer');
  const dialog = page.getByRole('dialog');
  await dialog.getByText('Felix Seidel, Ole Pfeiffer').waitFor();
  await choose(combobox(dialog, 'Choose a trainer'), 'Emre Demir');
  await press(dialog, 'Add');
  // Only Felix is named, as his contracts were ended above. Ole's change goes through in the same
  // run.
  await dialog
    .getByRole('alert')
    .filter({ hasText: /^Failed for Felix Seidel: There is no/ })
    .waitFor();
  await owner.pictures('many-failed');
  await press(dialog, 'Cancel');

  // Only Aylin is ticked here, yet the next dialog names Felix too: the failed person stayed
  // selected and Ole, who succeeded, did not. Either order of the names is accepted.
  await tick('Aylin Krämer');
  await press(list, 'Archive contracts');
  await page
    .getByRole('alertdialog')
    .getByText(/^(Felix Seidel, Aylin Krämer|Aylin Krämer, Felix Seidel)/)
    .waitFor();
  await owner.pictures('many-archive');
  // Cancelled, so no contract is archived by this test.
  await press(page.getByRole('alertdialog'), 'Cancel');
  await press(list, 'Clear selection');
});

it('lists the tasks of a colleague who has left, and marks what is still theirs', async () => {
  const { database } = owner.server;
  const user_id = owner.idOf('Sofia Moreau');
  // Removing her company roles is what makes her a colleague who has left; her tasks and
  // assignments stay.
  for (const { id } of database.find('user_company_roles', (row) => row.user_id === user_id))
    database.delete('user_company_roles', String(id));
  const [generator] = database.find('task_generators', () => true);
  const assignment_rules = { assignment_type: 'specific_users', user_ids: [user_id] };
  // A task generator is pointed at her alone, so that its list has a departed person to mark.
  database.write('task_generators', { id: generator?.id, assignment_rules });

  const reports = await owner.openTab({ type: 'task-reports' });
  await press(reports, /Sofia Moreau \(left\)/);
  const board = shownTab(owner.page);
  await combobox(board, 'Assignees').getByText('Sofia Moreau (left)').waitFor();
  const theirs = database.find('task_assignments', (row) => row.assignee_id === user_id);
  const shown = board.getByText(/^\d+ open$/);
  // Finished and cancelled tasks do not count. Of five assignments with one done and one
  // cancelled, the board has to say "3 open".
  const open = theirs.filter(
    ({ task_id }) =>
      !['done', 'cancelled'].includes(String(database.get('tasks', task_id)?.status)),
  );
  await expect.poll(() => shown.innerText()).toBe(`${open.length} open`);
  await board
    .getByText(/^Vertrag verlängern/)
    .first()
    .click();
  await board.getByText('The whole team can read every task.').waitFor();
  await owner.pictures('many-board');

  const [team] = database.find('chat_conversations', ({ title }) => title === 'Team Nordhang');
  const params = { conversationId: String(team?.id) };
  const chat = await owner.openTab({ type: 'chat-conversation', params });
  await press(chat, 'Group info');
  await chat.getByText('Sofia Moreau (left)').waitFor();
  // Each of these tabs must mark her name in the same way, at least once.
  for (const type of ['admin-client-groups', 'task-generators', 'client-list'] as const) {
    const tab = await owner.openTab({ type });
    await tab
      .getByText(/Sofia Moreau \(left\)/)
      .first()
      .waitFor();
    await owner.pictures(`many-${type}`);
  }
});
