/*
 * Puts a trainer's frequent tasks to the test with the keyboard and holds each to a budget of
 * keys. The table gives a client, a limit and a function that does the task; the single test at
 * the end opens the client, resets the shared counter, runs the function and compares. Keys that
 * navigate or press something go through one counting helper, while typed text bypasses it. The
 * waits between steps cost no keys. All tasks share one signed-in trainer, so rows and open
 * sections can outlast the task that made them.
 */
import { expect, it } from 'vitest';
import { signedInAs } from './support/workstation';

const trainer = signedInAs('trainer');

/** Every key that leads somewhere or presses something. What is written isn't among them. */
let keys = 0;

/**
 * A chord such as Control+k or Shift+Tab counts as one key. A task that called the page's keyboard
 * directly would escape its budget.
 */
async function press(key: string): Promise<void> {
  await trainer.page.keyboard.press(key);
  keys += 1;
}

/**
 * The text goes to whatever has the focus at that moment, hence the holds or tabTo before many of
 * the calls.
 */
const write = (text: string) => trainer.page.keyboard.type(text);

/** As a screen reader would say it, as far as our pages need that. */
const focused = () =>
  trainer.page.evaluate(() => {
    const element = document.activeElement;
    const isField = element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement;
    // Only form fields are asked for labels. The empty list stands in for an element that is no
    // field, or whose labels are null, so that the destructuring can't throw.
    const [label] = (isField && element.labels) || [];
    // The order decides the name: aria-label, then the label's text, then the element's own text.
    // An empty aria-label still wins, because ?? passes over null and undefined alone.
    return element?.getAttribute('aria-label') ?? (label ?? element)?.textContent ?? '';
  });

/** Presses Tab until something with this name has the focus. */
async function tabTo(name: RegExp, key = 'Tab'): Promise<void> {
  const passed: string[] = [];
  for (let at = await focused(); !name.test(at); at = await focused()) {
    // With nothing focused, the active element is the body and its text that of the whole page;
    // the cut keeps the error readable.
    passed.push(at.slice(0, 40));
    // The focus is checked before each press, so a name that already has it costs nothing. The
    // 91st mismatch throws, after 90 presses.
    if (passed.length > 90) throw new Error(`${name} is not among ${passed.join(' | ')}`);
    await press(key);
  }
}

/** Ctrl+K, then as many letters as it takes. */
async function command(letters: string, label: string): Promise<void> {
  await press('Control+k');
  // These letters are counted, unlike written text: "add" costs five keys with Ctrl+K and Enter.
  // They may come from the middle of a label, as "out s" does in "Workout sessions".
  for (const letter of letters) await press(letter);
  const selected = trainer.page.getByRole('option', { selected: true });
  // Enter runs whichever option is selected, so it has to wait until the list has caught up with
  // the letters.
  await expect.poll(() => selected.innerText()).toContain(label);
  await press('Enter');
}

/**
 * Waits for the focus to arrive by itself, where tabTo would spend keys on finding it.
 */
const holds = (name: RegExp) => expect.poll(focused).toMatch(name);

type Table = Parameters<typeof trainer.server.database.find>[0];

/** The server has a row of this client with such a value. */
const stored = (table: Table, client: string, value: unknown) =>
  expect
    .poll(() =>
      trainer.server.database.find(
        table,
        (row) => row.user_id === trainer.idOf(client) && Object.values(row).includes(value),
      ),
    )
    .not.toEqual([]);

async function save(key = 'Tab'): Promise<void> {
  await tabTo(/^Save/, key);
  await press('Enter');
}

/** It may be open from the task before. */
async function unfold(name: RegExp): Promise<void> {
  await tabTo(name);
  // Enter toggles, so pressing it on an open section would close it and hide what the task needs
  // next.
  if ((await trainer.page.locator(':focus').getAttribute('aria-expanded')) === 'false')
    await press('Enter');
}

/** What a trainer does most often: for whom, and how many keys it may take. */
const TASKS: readonly (readonly [task: string, client: string, most: number, () => unknown])[] = [
  [
    'writes a note after a call',
    'Felix',
    10,
    async () => {
      await command('add', 'Add note');
      await holds(/^Note/);
      await write('The knee is better');
      await save();
      await stored('client_notes', 'Felix', 'The knee is better');
    },
  ],
  [
    'logs a weight',
    'Felix',
    9,
    async () => {
      await command('gre', 'Progress');
      await holds(/^Progress/);
      // Tab passes over a disabled button, and tabTo would walk past it.
      await expect.poll(() => trainer.page.getByText('Log value').isEnabled()).toBe(true);
      await tabTo(/^Log value/);
      await press('Enter');
      await holds(/^Value/);
      await write('81');
      await press('Enter');
      // A number, though text was typed: the lookup compares strictly, and the string "81"
      // wouldn't match.
      await stored('metric_entries', 'Felix', 81);
    },
  ],
  [
    'changes a weight of a coming training',
    'Felix',
    20,
    async () => {
      // Of the 20 keys, five go to this command and four to the presses of Enter below, which
      // leaves 11 for Tab.
      await command('cal', 'Calendar');
      await holds(/^Calendar/);
      await tabTo(/^Next/);
      // The demo company skips a day soon.
      for (const _ of ['next week', 'the week after']) await press('Enter');
      // tabTo doesn't wait for content, it spends keys on whatever is there. The planned day has
      // to be on the page first.
      await trainer.page
        .getByRole('button', { name: /^Unterkörper.*Planned/ })
        .first()
        .waitFor();
      await tabTo(/^Unterkörper/);
      await press('Enter');
      await trainer.page.getByLabel('Set 1: Weight').first().waitFor();
      await tabTo(/^Set 1: Weight/);
      await write('71');
      // Walks backwards from the weight field to reach Save.
      await save('Shift+Tab');
      await trainer.page.getByText(/saved/i).first().waitFor();
    },
  ],
  [
    'exchanges an exercise of a running session',
    'Aylin',
    38,
    async () => {
      await command('out s', 'Workout sessions');
      await holds(/^Workout sessions/);
      await tabTo(/In progress/);
      await press('Enter');
      await holds(/^Weight/);
      await tabTo(/^Replace exercise/, 'Shift+Tab');
      await press('Enter');
      await write('front squat');
      await trainer.page.getByRole('heading', { name: '1 exercise' }).waitFor();
      await press('Enter');
      await trainer.page.getByRole('heading', { name: 'Front squat' }).waitFor();
    },
  ],
  [
    'skips a day',
    'Felix',
    17,
    async () => {
      await command('out s', 'Workout sessions');
      await holds(/^Workout sessions/);
      await tabTo(/^Day exceptions/);
      await press('Enter');
      await holds(/^Day$/);
      // Fills the date field part by part, day first: 03, 02 and 2031 are stored as 2031-02-03.
      await write('03022031');
      await save();
      await holds(/^Day$/);
      await stored('day_overrides', 'Felix', '2031-02-03');
    },
  ],
  [
    'changes the calories of a plan',
    'Aylin',
    27,
    async () => {
      await command('n pl', 'Nutrition plans');
      await holds(/^Nutrition plans/);
      await unfold(/^Viel Eiweiß/);
      await trainer.page.getByLabel('Calories').first().waitFor();
      await tabTo(/^Calories/);
      await write('2150');
      await press('Enter');
      // Searches all plans as one text, wherever in a plan the figure is kept. It proves the
      // change only as long as no plan contains 2150 beforehand.
      await expect
        .poll(() => JSON.stringify(trainer.server.database.find('nutrition_plans')))
        .toContain('2150');
    },
  ],
  [
    'adds a food to a meal',
    'Aylin',
    52,
    async () => {
      await command('n pl', 'Nutrition plans');
      await holds(/^Nutrition plans/);
      await unfold(/^Viel Eiweiß/);
      await trainer.page.getByText('Add food').first().waitFor();
      await tabTo(/^Add food/);
      await press('Enter');
      await write('Skyr');
      // Enter before the search has answered would have no food to take.
      await trainer.page
        .getByRole('list', { name: 'Foods found' })
        .getByText('Skyr')
        .first()
        .waitFor();
      await press('Enter');
      await holds(/^Amount/);
      await write('150');
      await press('Enter');
      await trainer.page
        .getByLabel(/^Quantity of Skyr/)
        .first()
        .waitFor();
    },
  ],
  [
    'changes a dose',
    'Aylin',
    32,
    async () => {
      await command('lement pl', 'Supplement plans');
      await holds(/^Supplement plans/);
      await unfold(/^Grundversorgung/);
      await trainer.page.getByLabel('Edit: Kreatin').waitFor();
      await tabTo(/^Edit: Kreatin/);
      await press('Enter');
      await holds(/^Amount/);
      await write('7');
      await press('Enter');
      await trainer.page.getByText(/^7 g/).first().waitFor();
    },
  ],
  [
    'assigns a template',
    'Felix',
    13,
    async () => {
      await command('out p', 'Workout plans');
      await holds(/^Workout plans/);
      await tabTo(/^Assign plan/);
      await press('Enter');
      await holds(/^Template/);
      await press('Tab');
      await press('Space');
      await press('Enter');
      await trainer.page.getByRole('dialog').waitFor({ state: 'detached' });
    },
  ],
  [
    'writes to three clients',
    'Felix',
    20,
    async () => {
      await command('mes', 'Go to Messages');
      await tabTo(/^Broadcast$/);
      await press('Enter');
      await holds(/^Search people/);
      // Each client costs one counted key, the Enter that picks the match.
      for (const name of ['Konst', 'Aylin', 'Felix']) {
        await write(name);
        await press('Enter');
      }
      await trainer.page.getByText('3 selected').waitFor();
      await tabTo(/^Message$/);
      await write('See you on Monday');
      await tabTo(/^Send/);
      await press('Enter');
      // The question opens with the focus on Cancel, so a second Enter in haste sends nothing;
      // Send has to be sought again.
      await holds(/^Cancel/);
      await tabTo(/^Send/);
      await press('Enter');
      const sent = () =>
        trainer.server.database.find(
          'chat_messages',
          ({ content }) => content === 'See you on Monday',
        );
      await expect.poll(sent).toHaveLength(3);
    },
  ],
];

it.each(TASKS)('%s (%s) with at most %i keys', async (_, client, most, run) => {
  await trainer.openClient(client);
  // Reset after the client is open, so that getting there isn't charged to the task.
  keys = 0;
  await run();
  expect(keys).toBeLessThanOrEqual(most);
});
