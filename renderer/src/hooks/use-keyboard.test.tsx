/*
 * Presses keys on rendered bindings and checks both effects of `useKeyboard`: whether the handler
 * runs, and whether the browser's default is prevented. The later tests cover several bindings of
 * one combination, an open question in front, and the moment a view appears.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { createRoot } from 'react-dom/client';
import { expect, it, onTestFinished, vi } from 'vitest';
import { ConfirmDialog } from '@/components/ui';
import { formatShortcut } from '@/lib/input/shortcut';
import { ViewActivity } from '@/lib/query/view-activity';
import { useShortcutStore } from '@/stores/shortcut-store';
import { stubBridge } from '@/test/page-bridge';
import { useKeyboard } from './use-keyboard';

/**
 * The input gives the field cases a target. Without a `label` the hook falls back to `keys`.
 */
function Binding({ keys, run, label }: { keys: string; run: () => void; label?: string }) {
  useKeyboard(keys, run, { label });
  return <input />;
}

// The columns are the binding, the press, where it lands, the platform and whether it fires.
// Modifiers must match exactly, so an extra Shift stops `ctrl+k`. On darwin `ctrl` means the Cmd
// key, except with Tab. In a field, `esc` and `ctrl+z` stay with the field, as does
// `alt+arrowleft` on darwin. The Greek κ still fires through its `code`.
it.each<[string, KeyboardEventInit, 'page' | 'field', string, boolean]>([
  ['control + s', { key: 'S', ctrlKey: true }, 'page', 'linux', true],
  ['ctrl+k', { key: 'k', ctrlKey: true, shiftKey: true }, 'page', 'linux', false],
  ['esc', { key: 'Escape' }, 'page', 'linux', true],
  ['esc', { key: 'Escape' }, 'field', 'linux', false],
  ['ctrl+b', { key: 'b', ctrlKey: true }, 'field', 'linux', true],
  ['ctrl+z', { key: 'z', ctrlKey: true }, 'page', 'linux', true],
  ['ctrl+z', { key: 'z', ctrlKey: true }, 'field', 'linux', false],
  ['alt+arrowleft', { key: 'ArrowLeft', altKey: true }, 'field', 'linux', true],
  ['alt+arrowleft', { key: 'ArrowLeft', altKey: true }, 'field', 'darwin', false],
  ['ctrl+k', { key: 'k', metaKey: true }, 'page', 'darwin', true],
  ['ctrl+k', { key: 'k', ctrlKey: true }, 'page', 'darwin', false],
  ['ctrl+k', { key: 'κ', code: 'KeyK', ctrlKey: true }, 'page', 'linux', true],
  ['ctrl+tab', { key: 'Tab', ctrlKey: true }, 'page', 'darwin', true],
])('%s on %j in a %s on %s fires: %s', (keys, press, place, platform, fires) => {
  stubBridge({ platform });
  const run = vi.fn();
  render(<Binding keys={keys} run={run} />);
  const target = place === 'field' ? screen.getByRole('textbox') : document.body;
  // `fireEvent` returns false once a handler has called `preventDefault`, hence the negation.
  const isPrevented = !fireEvent.keyDown(target, press);
  // Compared as a pair: a press that doesn't fire must also keep its default action.
  expect([run.mock.calls.length > 0, isPrevented]).toEqual([fires, fires]);
});

it('runs every binding that is shown, and lists the newest of them', () => {
  const ran: string[] = [];
  const bind = (label: string) => (
    <Binding keys="escape" label={label} run={() => ran.push(label)} />
  );
  const page = render(
    <>
      {bind('first')}
      {bind('second')}
      <ViewActivity active={false}>{bind('hidden')}</ViewActivity>
    </>,
  );
  fireEvent.keyDown(document.body, { key: 'Escape' });
  expect(ran).toEqual(['first', 'second']);
  // The store lists one entry per combination. The hidden binding is rendered last, yet `second`
  // is listed, because only shown views count.
  expect(useShortcutStore.getState().getAll()).toMatchObject([{ label: 'second' }]);
  page.unmount();
  expect(useShortcutStore.getState().shortcuts.size).toBe(0);
});

it('leaves what is behind a question alone, and its keys from the browser', () => {
  const run = vi.fn();
  render(
    <>
      <Binding keys="ctrl+w" run={run} />
      <ConfirmDialog open title="Delete?" onConfirm={vi.fn()} onCancel={vi.fn()} />
    </>,
  );
  // False means that the default was prevented: the hook does that before it looks for an open
  // question, and only then skips the handler.
  expect(fireEvent.keyDown(document.body, { key: 'w', ctrlKey: true })).toBe(false);
  expect(run).not.toHaveBeenCalled();
});

it('takes a key that is pressed as soon as its view appears', async () => {
  // Under `act` React would flush passive effects before the test goes on, and a listener added
  // too late would go unnoticed.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false);
  onTestFinished(() => void vi.unstubAllGlobals());
  const run = vi.fn();
  const place = document.createElement('div');
  // The observer calls back in a microtask right after the DOM changes, so the key comes before
  // later effects can be relied on. It has to observe before `render` is called.
  const appeared = new Promise((resolve) =>
    new MutationObserver(resolve).observe(place, { childList: true }),
  );
  const root = createRoot(place);
  root.render(<Binding keys="ctrl+k" run={run} />);
  await appeared;
  fireEvent.keyDown(document.body, { key: 'k', ctrlKey: true });
  // Unmounted before the check, so that a failure leaves no listener on the document.
  root.unmount();
  expect(run).toHaveBeenCalledOnce();
});

it('writes a combination the way the keyboard is labelled', () => {
  expect(formatShortcut('shift+ctrl+f', false)).toBe('Ctrl+Shift+F');
  expect(formatShortcut('shift+ctrl+f', true)).toBe('Cmd+Shift+F');
});
