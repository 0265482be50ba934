import type { Page } from 'playwright-core';
import type { RecordedRequest } from '../../../demo/http/journal';
import type { Mutation } from '../../../demo/sync/mutation';
import type { Workstation } from '../workstation';
import {
  type Control,
  clearNotices,
  controlIn,
  hasChanged,
  noticesIn,
  type Place,
  placeIn,
  watchChanges,
} from './controls';
import type { OutsideWorld } from './outside-world';
import { comeToRest } from './rest';

/** A second, on a machine that other tests keep busy. */
const REPLY_MS = 3000;

/** What the application does by itself, whatever is pressed. */
const HOUSEKEEPING = /\/(auth|health|diagnostics|staff-time|events|presence|typing)/;
const STAMPS = /"(\w+_at|\w*[kK]ey)":"[^"]*",?/g;
const IDS = /"id":"[^"]*",?/g;

/** The changes that a request asks for, alike when they would make the same thing again. */
function writesOf({ method, target, body }: RecordedRequest): string[] {
  if (method === 'GET' || HOUSEKEEPING.test(target)) return [];
  const { mutations = [{}] } = JSON.parse(body || '{}');
  if (!target.endsWith('/sync/batch')) return [`${method} ${target} ${body.replace(STAMPS, '')}`];
  return mutations.map(({ table, operation, payload }: Mutation) => {
    const row = JSON.stringify(payload).replace(STAMPS, '');
    return `${operation} ${table} ${operation === 'create' ? row.replace(IDS, '') : row}`;
  });
}

const isLost = ({ outcome }: RecordedRequest) => outcome === 'cut' || Number(outcome) >= 400;

let trials = 1000;

/** Uses one control as a person would, and tells which rules it breaks. */
export class Trial {
  /** What it types into a text, found again by nothing else. */
  readonly word = `Qu${trials++}`;
  readonly #flaws: string[] = [];
  readonly #earlier: ReadonlySet<RecordedRequest>;

  constructor(
    private readonly user: Workstation,
    private readonly outside: OutsideWorld,
    private readonly control: Control,
    /** Clicks twice, and presses again when the server takes its time. */
    private readonly isImpatient: boolean,
  ) {
    this.#earlier = new Set(user.server.journal.requests);
  }

  async run(): Promise<readonly string[]> {
    const { kind } = this.control;
    await clearNotices(this.user.page);
    if (kind === 'number' || kind === 'text') await this.#type();
    else await this.#press();
    await this.#readNotices();
    return this.#flaws;
  }

  get #requests(): readonly RecordedRequest[] {
    return this.user.server.journal.requests.filter((request) => !this.#earlier.has(request));
  }

  #blame(isFlaw: boolean, flaw: string): void {
    if (isFlaw) this.#flaws.push(flaw);
  }

  async #press(): Promise<void> {
    const { page } = this.user;
    const { kind, isChosen } = this.control;
    // In a field with a list, Enter belongs to the form around it.
    const isField = (await controlIn(page).and(page.locator('input[role="combobox"]')).count()) > 0;
    const key = kind === 'toggle' ? 'Space' : isField ? 'ArrowDown' : 'Enter';
    // A person comes there by other keys. At once, Enter would count as the second press of the last.
    await page.keyboard.press('Shift');
    await controlIn(page).focus();
    const before = await placeIn(page);
    await watchChanges(page);
    const used = this.outside.timesUsed;
    const { isHandle, middle } = await controlIn(page).evaluate((element) => ({
      isHandle: element.hasAttribute('aria-roledescription'),
      middle: element.getBoundingClientRect().width / 2,
    }));
    // A handle is dragged, not clicked. Entries cover all of a day but its upper edge.
    if (this.isImpatient && !isHandle)
      await controlIn(page).dblclick({ force: true, position: { x: middle, y: 3 } });
    else await page.keyboard.press(key);

    const pressedAt = Date.now();
    // A button may be there for its tooltip alone, which the focus has brought up.
    const tip = page.getByRole('tooltip');
    const hasReply = async () =>
      this.outside.timesUsed > used || (await hasChanged(page)) || (await tip.isVisible());
    while (!(await hasReply()) && Date.now() < pressedAt + REPLY_MS) await page.waitForTimeout(20);
    this.#blame(!isChosen && !(await hasReply()), 'does nothing that can be seen');
    if (this.isImpatient) await this.#pressAgain(key, before);
    await comeToRest(page);
    const writes = this.#requests.flatMap(writesOf);
    const twice = writes.find((write, index) => writes.indexOf(write) < index);
    // What could not be sent is sent again by itself.
    this.#blame(
      twice !== undefined && !this.#requests.some(isLost),
      `pressed twice, writes twice: ${twice?.slice(0, 80)}`,
    );

    const after = await placeIn(page);
    this.#blame(after.focus === 'nothing', 'leaves the focus nowhere');
    if (after.tab !== before.tab) await this.#closePage(before);
    else if (after.layers > before.layers) await this.#closeLayer(before, after);
  }

  /** As long as nothing says that the first press was enough. */
  async #pressAgain(key: string, before: Place): Promise<void> {
    const { page } = this.user;
    if ((await noticesIn(page).count()) > 0) return;
    const { tab, layers, isFocusOnControl } = await placeIn(page);
    if (tab !== before.tab || layers !== before.layers || !isFocusOnControl) return;
    const isSame = await controlIn(page).evaluate(
      (element, name) => `${element.ariaLabel} ${element.textContent}`.includes(name),
      this.control.name,
    );
    if (this.control.kind === 'button' && isSame) await page.keyboard.press(key);
  }

  async #closePage(before: Place): Promise<void> {
    const { page } = this.user;
    await page.keyboard.press('Control+w');
    await comeToRest(page);
    const { tab, focus } = await placeIn(page);
    const isLost = tab === before.tab && focus === 'nothing';
    this.#blame(isLost, 'opens a page that leaves the focus nowhere when it is closed');
  }

  async #closeLayer(before: Place, { tab, layers, isFocusInLayer, focus }: Place): Promise<void> {
    const { page } = this.user;
    this.#blame(!isFocusInLayer && focus !== 'nothing', `opens a layer, the focus is on ${focus}`);
    await page.keyboard.press('Escape');
    await comeToRest(page);
    const closed = await placeIn(page);
    this.#blame(closed.layers >= layers, 'opens a layer that Escape does not close');
    this.#blame(closed.layers < before.layers || closed.tab !== tab, 'Escape closes too much');
    // A field keeps the focus when its list closes. A button may be there only while its row has it.
    const isBack =
      closed.isFocusOnControl || closed.focus === focus || (await controlIn(page).count()) === 0;
    this.#blame(!isBack || closed.focus === 'nothing', `Escape gives the focus to ${closed.focus}`);
  }

  async #type(): Promise<void> {
    const { page } = this.user;
    const field = controlIn(page);
    const isNumber = this.control.kind === 'number';
    const typed = isNumber ? '7' : this.word;
    const before = await placeIn(page);
    const original = await textIn(page);

    await field.click();
    await page.keyboard.type(typed);
    const value = await textIn(page);
    this.#blame(isNumber && value !== typed, `adds to the number: ${original} becomes ${value}`);
    // In a dialog it closes that, which gives everything back; a long text is too good for one key.
    if (before.layers === 0 && (await field.and(page.locator('input')).count()) > 0) {
      await page.keyboard.press('Escape');
      await comeToRest(page);
      const escaped = await textIn(page);
      this.#blame(escaped !== original && escaped !== null, 'Escape keeps what was typed');
      this.#blame((await placeIn(page)).focus === 'nothing', 'Escape leaves the focus nowhere');
      if (escaped === null) return;
      await field.click();
      // The field has the focus, so that the click has only placed the caret.
      if (isNumber) await page.keyboard.press('Control+a');
      await page.keyboard.type(typed);
    }

    const full = (await textIn(page))?.trim();
    // What a form has created may open.
    const isForm = await field.evaluate((each) => each.closest('form') !== null);
    await page.keyboard.press('Enter');
    await comeToRest(page);
    const entered = await placeIn(page);
    this.#blame(entered.tab !== before.tab && !isForm, 'Enter leaves the page');
    this.#blame(entered.focus === 'nothing', 'Enter leaves the focus nowhere');
    const kept = (await textIn(page))?.trim();
    if (before.layers > 0 || entered.layers > 0 || kept === undefined) return;
    // A text that was sent or added leaves the field empty.
    const isSame = withoutBreaks(kept) === withoutBreaks(full);
    this.#blame(!isSame && kept !== '', `Enter makes "${kept}" of "${full}"`);
    await page.keyboard.press('Control+Tab');
    await comeToRest(page);
    await page.keyboard.press('Control+Shift+Tab');
    await comeToRest(page);
    const back = (await textIn(page))?.trim();
    this.#blame(back !== kept, `holds "${back}" instead of "${kept}" after going away and back`);
  }

  async #readNotices(): Promise<void> {
    const notices = await noticesIn(this.user.page).evaluateAll((each) =>
      each.map(({ dataset, textContent }) => ({ type: dataset.type, text: textContent })),
    );
    this.#blame(notices.length > 1, `gives ${notices.length} notices`);
    // A batch that fails stays in the outbox, and what it holds is saved on this machine.
    const isRefused = this.#requests.some(
      (request) =>
        isLost(request) && writesOf(request).length > 0 && !request.target.endsWith('/sync/batch'),
    );
    for (const { type, text } of notices) {
      this.#blame(isRefused && type === 'success', `is refused, and says: ${text}`);
      this.#blame(
        /\b(Error|HTTP|fetch|status|code|[45]\d\d)\b|_/.test(text ?? ''),
        `says: ${text}`,
      );
    }
  }
}

/** In a long text, Enter begins a line. */
const withoutBreaks = (text: string | undefined) => text?.replaceAll('\n', '');

const textIn = (page: Page): Promise<string | null> =>
  controlIn(page).evaluateAll(([field]) => {
    if (!field) return null;
    const isInput = field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement;
    return isInput ? field.value : field.textContent;
  });
