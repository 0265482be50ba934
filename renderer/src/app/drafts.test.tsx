/*
 * Drives editors with unsaved text through the ways a tab can go away: closing one tab, closing
 * all of them, unloading the window and popping the tab out. A small harness mounts one editor
 * inside a tab, with the recovery dialog beside it, so that a test types, asks for the close and
 * then answers the dialog. The layout store, the dirty flags and the recovery request live outside
 * the components, so the account is reset after each test. A table of real forms then goes down
 * the same path, to show that each of them reports its draft.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { toast } from 'sonner';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { GoalForm } from '@/features/clients/components/goals/goal-form';
import { SubstitutionForm } from '@/features/clients/components/substitution-form';
import { VacationModePanel } from '@/features/day-overrides/components/vacation-mode-panel';
import { CreateTemplateForm as CreateNutritionTemplate } from '@/features/nutrition/components/create-template-form';
import { DayTemplateForm } from '@/features/nutrition/components/editor/day-template-form';
import { CreateMealScheduleDialog } from '@/features/nutrition/components/schedules/create-meal-schedule-dialog';
import { CreateSurveyForm } from '@/features/surveys/components/list/create-survey-form';
import { CreateTemplateForm as CreateWorkoutTemplate } from '@/features/workouts/components/create-template-form';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { i18n } from '@/i18n';
import { useEditorCloseRecovery } from '@/lib/editors/close-recovery';
import { requestCloseAllTabs, requestCloseTab } from '@/lib/editors/close-tabs';
import { useEditorDirtyFlags } from '@/lib/editors/editor-registry';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import { popOutTab } from '@/lib/tabs/pop-out';
import { clientTab } from '@/lib/tabs/tab-requests';
import { resetAccount } from '@/stores/account-reset';
import { openTab, useLayoutStore } from '@/stores/layout-store';
import { stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { EditorCloseRecoveryDialog } from './editor-close-recovery-dialog';
import { useSaveBeforeClose } from './use-save-before-close';

const TAB = 'client-1';
/**
 * Callbacks that do nothing, so that in the forms given these props only the closing of the tab
 * decides what becomes of the typed text.
 */
const UNSENT = { isSubmitting: false, async onSubmit() {}, onCancel() {}, onClose() {} };

type Write = (text: string) => Promise<unknown>;

interface EditorProps {
  write: Write;
  recoverable: boolean;
  onCarry?: ((text: string) => void) | undefined;
}

/**
 * Minimal editor that counts as dirty while its text differs from the last saved text. A save
 * marks exactly the text it was called with as saved: if "draft" is written while the field
 * already holds "draft and more", the editor is still dirty afterwards.
 */
function Editor({ write, recoverable, onCarry }: EditorProps) {
  const [saved, setSaved] = useState('');
  const [text, setText] = useState('');
  // Going back to the saved text makes the editor clean at once, because dirtiness is nothing but
  // the comparison of the two.
  const discard = () => {
    setText(saved);
    return true;
  };
  function carry() {
    onCarry?.(text);
    return () => {};
  }
  // The arguments are the dirty check, the save and, for a recoverable editor only, the ways to
  // read, drop or carry the draft. Without onCarry the carry entry is undefined, and a pop-out has
  // to save the text instead.
  useWindowCloseSave(
    () => text !== saved,
    () => write(text).then(() => setSaved(text)),
    recoverable ? { getDraft: () => text, discard, carry: onCarry && carry } : undefined,
  );
  return <input value={text} onChange={(event) => setText(event.target.value)} />;
}

function Window(editor: EditorProps) {
  useSaveBeforeClose();
  // The editor lives only while its tab is in the first pane, so closing the tab unmounts it. The
  // dialog sits outside this condition and survives.
  const isOpen = useLayoutStore(({ panes }) => panes[0]?.tabs.includes(TAB));
  return (
    <>
      <EditorTabContext value={TAB}>{isOpen && <Editor {...editor} />}</EditorTabContext>
      <EditorCloseRecoveryDialog />
    </>
  );
}

const type = (value: string) =>
  fireEvent.change(screen.getByRole('textbox'), { target: { value } });
const openTabs = () => useLayoutStore.getState().panes[0]?.tabs;
/**
 * Waits for the button instead of expecting it at once, since the dialog opens only after the
 * refused save has settled.
 */
const button = (key: 'cancel' | 'unsavedDraftCopy' | 'unsavedDraftDiscardClose') =>
  screen.findByRole('button', { name: i18n.t(`common.${key}`) });
const REFUSAL = 'Not a number';
const refuse: Write = () => Promise.reject(new Error(REFUSAL));

/** A tab with the unsaved text "draft". */
function openDraft(write: Write, recoverable = true, onCarry?: EditorProps['onCarry']) {
  // The tab has to be open before the render, because Window shows the editor for an open tab
  // only. Typing comes last and turns the clean, empty editor into a dirty one.
  openTab(clientTab('1', 'Anna'));
  render(<Window write={write} recoverable={recoverable} onCarry={onCarry} />);
  type('draft');
}

/** A write whose first call ends when the test says so. */
function slowWrite() {
  // A promise runs its executor at once, so finish already holds the real resolve when slowWrite
  // returns. All calls of write share this one promise: after finish() a second save ends without
  // further help.
  let finish = () => {};
  const first = new Promise<void>((resolve) => {
    finish = resolve;
  });
  return { write: vi.fn<Write>(() => first), finish: () => finish() };
}

afterEach(() => act(resetAccount));

describe('closing a tab', () => {
  it('saves its draft once, however often it is asked to', async () => {
    const { write, finish } = slowWrite();
    openDraft(write);
    expect(useEditorDirtyFlags.getState().tabs).toEqual({ [TAB]: true });
    void requestCloseTab(TAB);
    // Arrives while the first save is still pending, and has to join it: a second write of "draft"
    // would fail the last expectation.
    void requestCloseTab(TAB);
    finish();
    await vi.waitFor(() => expect(useEditorDirtyFlags.getState().tabs).toEqual({}));
    expect(write.mock.calls).toEqual([['draft']]);
  });

  it('saves what is typed during the save, and spares a tab that opened meanwhile', async () => {
    const { write, finish } = slowWrite();
    openDraft(write);
    const closed = requestCloseAllTabs();
    // The first write has already taken "draft", so this text is dirty again when that write ends.
    // It needs a write of its own before the tab may go.
    type('draft and more');
    // Opened after the request to close all, which covers only the tabs that were open when it was
    // made.
    openTab(clientTab('2', 'Ben'));
    finish();
    await closed;
    expect(write.mock.calls).toEqual([['draft'], ['draft and more']]);
    expect(openTabs()).toEqual(['client-2']);
  });
});

describe('a draft that cannot be saved', () => {
  it('stays on Cancel, can be copied, and is dropped on Discard', async () => {
    const user = userEvent.setup();
    openDraft(refuse);
    void requestCloseTab(TAB);
    // The harmless answer holds the focus, so that a stray Enter keeps the draft.
    expect(await button('cancel')).toHaveFocus();
    await user.click(await button('cancel'));
    expect(screen.getByRole('textbox')).toHaveValue('draft');

    void requestCloseTab(TAB);
    await user.click(await button('unsavedDraftCopy'));
    // The copy puts the tab's title above its text, so that several drafts can be told apart.
    expect(await navigator.clipboard.readText()).toBe('Anna\ndraft');
    // The refusal's reason is shown as a toast. The check with "in" narrows the type, as an entry
    // in this list need not have a title.
    const isTold = () =>
      toast.getToasts().some((each) => 'title' in each && each.title === REFUSAL);
    expect(isTold()).toBe(true);
    await user.click(await button('unsavedDraftDiscardClose'));
    expect(openTabs()).toEqual([]);
    // The toast has to leave together with the draft it speaks of, though not necessarily in the
    // same moment.
    await vi.waitFor(() => expect(isTold()).toBe(false));
  });

  it('is not discarded once it differs from what the user was asked about', async () => {
    openDraft(refuse);
    void requestCloseTab(TAB);
    const discard = await button('unsavedDraftDiscardClose');
    // Changes the field behind the open dialog. The question was about "draft", so a yes to it no
    // longer covers what the editor holds now.
    type('another draft');
    await userEvent.click(discard);
    expect(screen.getByRole('alert')).toHaveTextContent(i18n.t('common.unsavedDraftChanged'));
    expect(screen.getByRole('textbox')).toHaveValue('another draft');
  });

  it('is no longer asked about once nothing of it is left, and its window stays', async () => {
    openDraft(refuse);
    void requestCloseTab(TAB);
    await button('cancel');
    // An empty field equals the saved text, so the editor is clean and the question withdraws
    // itself. The tab stays, because nobody has confirmed the close.
    type('');
    expect(screen.queryByRole('alertdialog')).toBeNull();
    expect(openTabs()).toEqual([TAB]);
  });

  it('cannot be discarded when its editor offers no recovery', async () => {
    // Without recovery functions nothing could drop the draft, so the dialog may only offer to go
    // back.
    openDraft(refuse, false);
    void requestCloseTab(TAB);
    expect(await button('unsavedDraftDiscardClose')).toBeDisabled();
  });

  it('keeps its window open until it is discarded, but not past a sign-out', async () => {
    const closeWindow = vi.fn(async () => ({ success: true }));
    stubBridge({ closeWindow });
    // dispatchEvent returns false when a listener has called preventDefault, so false means that
    // the unload is held back.
    const mayUnload = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
    openDraft(refuse);
    expect(mayUnload()).toBe(false);
    const discard = await button('unsavedDraftDiscardClose');
    expect(closeWindow).not.toHaveBeenCalled();
    await userEvent.click(discard);
    expect(closeWindow).toHaveBeenCalledOnce();

    // The stubbed closeWindow leaves the page alive, so the editor can become dirty once more.
    type('again');
    resetAccount();
    // With the account reset, the text left in the field must no longer hold the window back.
    expect(mayUnload()).toBe(true);
  });
});

it.each([
  ['workout template', <CreateWorkoutTemplate key="w" {...UNSENT} />],
  ['nutrition template', <CreateNutritionTemplate key="n" {...UNSENT} />],
  ['questionnaire', <CreateSurveyForm key="s" {...UNSENT} />],
  ['vacation', <VacationModePanel key="v" clientContractId="contract" onClose={() => {}} />],
  ['substitution', <SubstitutionForm key="u" onClose={() => {}} />],
  ['goal', <GoalForm key="g" clientId="c" onSave={async () => {}} onClose={() => {}} />],
  [
    'planned meal',
    <CreateMealScheduleDialog
      key="m"
      userId="c"
      contractId="contract"
      today="2026-12-31"
      onClose={() => {}}
    />,
  ],
  [
    'day template',
    <DayTemplateForm
      key="d"
      template={{ id: 'd', calories: 1800, protein: 120, carbs: 180, fat: 60 }}
      onEdit={() => {}}
      onSave={() => {}}
      onCancel={() => {}}
    />,
  ],
])('asks before closing drops what was typed for a new %s', async (_, form) => {
  openTab(clientTab('1', 'Anna'));
  render(
    <>
      <EditorTabContext value={TAB}>{form}</EditorTabContext>
      <EditorCloseRecoveryDialog />
    </>,
    withCache(),
  );
  // getAllByRole throws when it finds nothing, so the fallback to document below serves the type
  // checker only.
  const [name] = screen.getAllByRole('textbox');
  fireEvent.change(name ?? document, { target: { value: 'Knee rehab' } });
  void requestCloseTab(TAB);
  const discard = await button('unsavedDraftDiscardClose');
  // The recorded draft must contain the typed words, or Copy would have nothing of them to offer.
  expect(useEditorCloseRecovery.getState().request?.items).toMatchObject([
    { text: expect.stringContaining('Knee rehab') },
  ]);
  await userEvent.click(discard);
  expect(openTabs()).toEqual([]);
});

describe('popping a tab out', () => {
  it('saves before the window opens and again after, and opens only one', async () => {
    const write = vi.fn<Write>(async () => {});
    // Types while the new window is being opened, which is after the first save and before the tab
    // leaves this window.
    const detachTab = vi.fn(async () => {
      type('typed meanwhile');
      return { success: true };
    });
    stubBridge({ detachTab });
    openDraft(write);
    // Both calls start before either has ended. The second finds the tab already on its way out
    // and answers false, so that detachTab runs once.
    expect(await Promise.all([popOutTab(TAB), popOutTab(TAB)])).toEqual([true, false]);
    expect(detachTab.mock.calls).toEqual([
      [TAB, 'client-detail', { clientId: '1', title: 'Anna' }],
    ]);
    expect(write.mock.calls).toEqual([['draft'], ['typed meanwhile']]);
    expect(openTabs()).toEqual([]);
  });

  it('closes the new window again when what was typed meanwhile is refused', async () => {
    const closeDetachedTab = vi.fn(async () => ({ success: true }));
    const detachTab = async () => {
      type('no number');
      return { success: true };
    };
    stubBridge({ detachTab, closeDetachedTab });
    // Accepts "draft" only: the save before the pop-out succeeds, and the one for the text typed
    // meanwhile fails.
    openDraft((text) => (text === 'draft' ? Promise.resolve() : refuse(text)));
    expect(await popOutTab(TAB)).toBe(false);
    // The refused text exists only here, so the tab has to stay here and the new window must go,
    // or the tab would be open twice.
    expect(closeDetachedTab.mock.calls).toEqual([[TAB]]);
    expect(screen.getByRole('textbox')).toHaveValue('no number');
  });

  it('hands over what only its user may send, and all of it that was typed by then', async () => {
    const carried = vi.fn<(text: string) => void>();
    const detachTab = async () => {
      type('How is your knee');
      return { success: true };
    };
    stubBridge({ detachTab });
    // The write refuses everything, so a successful pop-out shows that a draft with a carry
    // function is handed over and not saved.
    openDraft(refuse, true, carried);
    expect(await popOutTab(TAB)).toBe(true);
    expect(carried.mock.calls).toEqual([['draft'], ['How is your knee']]);
  });

  it('closes its window when the tab is closed, even after it lost its record', () => {
    const closeDetachedTab = vi.fn(async () => ({ success: true }));
    stubBridge({ closeDetachedTab });
    const layout = useLayoutStore.getState();
    openTab(clientTab('1', 'Anna'));
    // Popped out first, then closed along with all the others, then closed by its id: across these
    // steps the bridge must be asked to close the window exactly once.
    layout.detachTab(TAB);
    layout.closeAllTabs();
    layout.closeTab(TAB);
    expect(closeDetachedTab.mock.calls).toEqual([[TAB]]);
    openTab(clientTab('1', 'Anna'));
    expect(openTabs()).toEqual([TAB]);
  });

  it('leaves it in place when its draft is refused', async () => {
    const detachTab = vi.fn();
    stubBridge({ detachTab });
    openDraft(refuse);
    // Not awaited yet, because the promise settles only after the dialog is answered; awaiting it
    // here would block the test for good.
    const popped = popOutTab(TAB);
    await userEvent.click(await button('cancel'));
    expect(await popped).toBe(false);
    expect(detachTab).not.toHaveBeenCalled();
  });
});
