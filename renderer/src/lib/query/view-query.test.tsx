/*
 * Tests the query hooks in the two situations where a mounted component must hold back: in a
 * hidden view, and on a page that is drawn ahead. Most responses are running numbers, so a value
 * on screen also tells which request it came from. The hidden views are switched with `show` and
 * `hide` on one mounted tree, whereas the page ahead goes through the states of `DrawnAhead`.
 * Requests are counted at each stage.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Activity, type ReactNode, useRef } from 'react';
import { describe, expect, it, vi } from 'vitest';
import { type DrawingAhead, DrawnAhead } from '@/lib/tabs/drawn-ahead';
import * as feedback from '../feedback';
import { createQueryClient } from './query-client';
import { renderHiddenViews, ViewActivity } from './view-activity';
import {
  CancelledError,
  QueryClientProvider,
  useInfiniteQuery,
  useQueries,
  useQuery,
} from './view-query';

/**
 * Mounts the view hidden and switches it without remounting, so the state inside survives. The
 * children are the same element each time, which means that they render again only for their own
 * state or a context they read, not because of the switch itself.
 */
function view(children: ReactNode, cache = createQueryClient()) {
  const at = (active: boolean) => (
    <QueryClientProvider client={cache}>
      <ViewActivity active={active}>{children}</ViewActivity>
    </QueryClientProvider>
  );
  const { rerender } = render(at(false));
  return { cache, show: () => rerender(at(true)), hide: () => rerender(at(false)) };
}

/** Returns 1, 2, 3 … */
const counter = () => {
  let reads = 0;
  return vi.fn(async () => {
    reads += 1;
    return reads;
  });
};

function Reading({ read, enabled = true }: { read: () => Promise<number>; enabled?: boolean }) {
  // Counts renderings in a ref, which causes none itself, and exposes the number in the DOM. The
  // input is uncontrolled: its text would be lost if the view were mounted anew.
  const renders = useRef(0);
  renders.current += 1;
  const { data } = useQuery({ queryKey: ['a'], queryFn: read, enabled });
  return (
    <label>
      value {data ?? 'none'} <input aria-label="draft" data-renders={renders.current} />
    </label>
  );
}

function Lists({ listed, paged }: Record<'listed' | 'paged', () => Promise<number>>) {
  const answered = useQueries({
    queries: [
      { queryKey: ['one'], queryFn: listed },
      { queryKey: ['off'], queryFn: listed, enabled: false },
    ],
    // The query 'off' never has data, so this count is 1 at most.
    combine: (reads) => reads.filter(({ data }) => data !== undefined).length,
  });
  const pages = useInfiniteQuery({
    queryKey: ['pages'],
    queryFn: paged,
    initialPageParam: 0,
    // There is always a next page, so the button can ask for one at any time, even while the view
    // is hidden.
    getNextPageParam: (_page, all) => all.length,
  });
  return (
    <button type="button" onClick={() => void pages.fetchNextPage()}>
      {answered} listed, {pages.data?.pages.length ?? 0} pages{pages.hasNextPage && ' and more'}
    </button>
  );
}

/**
 * `requested` lists the calls in the order of these properties, and the expected arrays rely on
 * it. The counts are never reset.
 */
const ahead = {
  kept: counter(),
  paged: counter(),
  costly: counter(),
  discarded: counter(),
  failing: vi.fn(() => Promise.reject(new Error('offline'))),
  superseded: vi.fn(() => Promise.reject(new CancelledError({ silent: true }))),
};

/**
 * Has a component of its own, because a rendering of `PageAhead` for other responses would start a
 * pending query again. Here, a second request could only come from a rendering for the superseded
 * one.
 */
function SupersededAhead() {
  useQuery({ queryKey: ['superseded'], queryFn: ahead.superseded });
  return null;
}

function PageAhead() {
  const { data } = useQuery({ queryKey: ['kept'], queryFn: ahead.kept });
  const pages = useInfiniteQuery({
    queryKey: ['paged'],
    queryFn: ahead.paged,
    initialPageParam: 0,
    getNextPageParam: () => null,
  });
  useQuery({ queryKey: ['costly'], queryFn: ahead.costly, meta: { isCostly: true } });
  useQuery({ queryKey: ['discarded'], queryFn: ahead.discarded, gcTime: 0 });
  useQuery({ queryKey: ['failing'], queryFn: ahead.failing });
  return (
    <p>
      value {data ?? 'none'}, pages {pages.data?.pages.join() ?? 'none'}
    </p>
  );
}

describe('a hidden view', () => {
  it('fetches nothing, keeps its input and fetches once when it is shown after a change', async () => {
    const read = counter();
    const { cache, show, hide } = view(<Reading read={read} />);
    await cache.invalidateQueries();
    expect(read).not.toHaveBeenCalled();

    show();
    await screen.findByText('value 1');
    await userEvent.type(screen.getByLabelText('draft'), 'typed');
    hide();
    const { renders } = screen.getByLabelText('draft').dataset;
    await cache.invalidateQueries();
    // Written while hidden, this value must not cause a rendering. It also clears the mark of the
    // invalidation before, which is why the query is invalidated once more before the view is
    // shown.
    cache.setQueryData(['a'], 99);
    expect(read).toHaveBeenCalledTimes(1);
    expect(screen.getByLabelText('draft').dataset.renders).toBe(renders);

    await cache.invalidateQueries();
    show();
    await screen.findByText('value 2');
    expect(screen.getByLabelText('draft')).toHaveValue('typed');
  });

  it('forgets a withdrawn value before it is shown again', async () => {
    const { cache, show, hide } = view(<Reading read={counter()} />);
    show();
    await screen.findByText('value 1');
    hide();
    // The reset alone doesn't render a hidden view, which would come back with 'value 1'. `act`
    // also waits for the transition in which `renderHiddenViews` renders.
    await act(async () => {
      void cache.resetQueries();
      renderHiddenViews();
    });
    expect(screen.getByText('value none')).toBeVisible();
  });

  // The inner view is active but inherits the hidden state of the outer one. Both halves share one
  // `read`, so the last line covers them together.
  it('cannot be shown from within, and a query that its caller disabled stays so', async () => {
    const read = counter();
    const inner = view(
      <ViewActivity active>
        <Reading read={read} />
      </ViewActivity>,
    );
    await inner.cache.invalidateQueries();
    const off = view(<Reading read={read} enabled={false} />);
    off.show();
    await off.cache.invalidateQueries();
    expect(read).not.toHaveBeenCalled();
  });

  it('suspends lists of queries and paged queries as a whole', async () => {
    const [listed, paged] = [counter(), counter()];
    const { cache, show, hide } = view(<Lists listed={listed} paged={paged} />);
    expect(screen.getByText('0 listed, 0 pages')).toBeVisible();
    show();
    await userEvent.click(await screen.findByText('1 listed, 1 pages and more'));
    await screen.findByText('1 listed, 2 pages and more');
    hide();
    await cache.invalidateQueries();
    // Asking for a page while hidden must do nothing: the counts stay at one list and two pages.
    await userEvent.click(screen.getByText('1 listed, 2 pages and more'));
    expect([listed, paged].map((read) => read.mock.calls.length)).toEqual([1, 2]);
    show();
    // A paged query is refetched as a whole, so its two pages bring the calls from 2 to 4.
    await vi.waitFor(() => expect(paged).toHaveBeenCalledTimes(4));
    expect(listed).toHaveBeenCalledTimes(2);
    expect(screen.getByText('1 listed, 2 pages and more')).toBeVisible();
  });
});

describe('a page that is drawn ahead', () => {
  const requested = () => Object.values(ahead).map((response) => response.mock.calls.length);

  it('draws what it can use later, without a word about failures, and the rest once shown', async () => {
    const toast = vi.spyOn(feedback, 'showErrorToast').mockReturnValue();
    vi.spyOn(console, 'error').mockReturnValue();
    const cache = createQueryClient();
    const page = (drawing: DrawingAhead | null) => (
      <QueryClientProvider client={cache}>
        <Activity mode={drawing ? 'hidden' : 'visible'}>
          <DrawnAhead value={drawing}>
            <PageAhead />
            <SupersededAhead />
          </DrawnAhead>
        </Activity>
      </QueryClientProvider>
    );
    const { rerender } = render(page('rehearsal'));
    await act(async () => undefined);
    expect(requested()).toEqual([0, 0, 0, 0, 0, 0]);

    rerender(page('anticipation'));
    await act(async () => undefined);
    // The costly query and the one with a gcTime of 0 aren't started. The failed one isn't
    // repeated by the rendering for the others, since its status is no longer pending.
    expect(requested()).toEqual([1, 1, 0, 0, 1, 1]);
    expect(screen.getByText('value 1, pages 1')).not.toBeVisible();
    expect(toast).not.toHaveBeenCalled();

    rerender(page(null));
    // Checked without waiting: the responses must be there as soon as the page is shown.
    expect(screen.getByText('value 1, pages 1')).toBeVisible();
    // The two kept responses are used as they are. The queries held back run for the first time,
    // and those that brought no data run again.
    await vi.waitFor(() => expect(requested()).toEqual([1, 1, 1, 1, 2, 2]));
  });
});
