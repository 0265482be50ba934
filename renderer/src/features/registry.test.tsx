/*
 * Tests how contributions of the features are gathered, and when a lazy screen calls its loader.
 */
import { render, screen } from '@testing-library/react';
import { Component, type ReactNode } from 'react';
import { expect, it, vi } from 'vitest';
import { lazy, preloadLazyComponent } from '@/components/lazy';
import { gather } from './contribution';
import { PAGE_COMPONENTS } from './registry';

const Screen = () => <p>loaded</p>;

it('finds the contributions of the features, and no inherited names', () => {
  expect(Object.keys(PAGE_COMPONENTS)).toContain('client-detail');
  // `in` follows the prototype chain, so an ordinary object literal would give true here.
  expect('constructor' in PAGE_COMPONENTS).toBe(false);
});

it('refuses a name that two features give, and names both', () => {
  const features = { a: { pages: { help: Screen } }, b: { pages: { help: Screen } } };
  expect(() => gather(features, 'pages')).toThrow('Both a and b contribute pages["help"]');
});

/**
 * Turns a failed load into text that the test can wait for; without a boundary React would unmount
 * the tree.
 */
class Boundary extends Component<{ children: ReactNode }> {
  override state = { failed: false };
  static getDerivedStateFromError = () => ({ failed: true });
  override render = () => (this.state.failed ? 'failed' : this.props.children);
}

it('loads a screen when it is first shown, and again after a failure', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Only the first call rejects. Later ones use the resolving function.
  const load = vi.fn(async () => ({ Screen })).mockRejectedValueOnce(new Error('no chunk'));
  const Lazy = lazy(load, 'Screen');
  expect(load).not.toHaveBeenCalled();

  render(<Lazy />, { wrapper: Boundary });
  await screen.findByText('failed');
  render(<Lazy />);
  await screen.findByText('loaded');
  expect(render(<Lazy />).container).toHaveTextContent('loaded');
  // Three renders, two calls: the first fails, the second loads, and the third reuses the loaded
  // screen.
  expect(load).toHaveBeenCalledTimes(2);
});

it('shows a preloaded screen at once', async () => {
  const Lazy = lazy(async () => ({ Screen }), 'Screen');
  await preloadLazyComponent(Lazy);
  // Checked without waiting, so the very first render must already hold the screen.
  expect(render(<Lazy />).container).toHaveTextContent('loaded');
});
