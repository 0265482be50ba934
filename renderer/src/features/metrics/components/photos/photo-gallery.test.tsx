/*
 * Drives the gallery as a user would, with the bridge stubbed and photo loading mocked. The 14
 * photos fill one page of 12 and leave 2 for a second, which lets the tests cross a page border.
 * They cover loading, comparison, stepping, filtering, time zones and a photo that disappears.
 */
import { render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import { ClientZoneContext } from '@/hooks/use-client-day';
import { i18n } from '@/i18n';
import { ipc } from '@/lib/ipc';
import { stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { PhotoGallery } from './photo-gallery';

/** Newest first; the last is the only one from the back. */
const PHOTOS = Array.from({ length: 14 }, (_, index) => ({
  id: `photo-${index}`,
  media_id: `media-${index}`,
  pose: index === 13 ? 'back' : 'front',
  caption: null,
  captured_at: `2026-08-${28 - index}T12:00:00Z`,
  weight_kg_snapshot: null,
  body_fat_pct_snapshot: null,
}));

// The tests find buttons by their English labels.
beforeEach(() => i18n.changeLanguage('en'));

const press = (name: string | RegExp) => userEvent.click(screen.getByRole('button', { name }));
/**
 * If the box is missing, the click lands on the body and does nothing, so a later expectation
 * fails.
 */
const tick = (index: number) =>
  userEvent.click(screen.getAllByRole('checkbox')[index] ?? document.body);

it('loads one page at a time, compares across pages, and forgets the choice with a filter', async () => {
  stubBridge();
  const load = vi.spyOn(ipc.clientMedia, 'loadPhoto');
  load.mockResolvedValue({ success: true, data: 'data:image/jpeg;base64,' });
  render(<PhotoGallery photos={PHOTOS} scope="scope" />, { wrapper: withCache().wrapper });
  await tick(0);
  expect(load).toHaveBeenCalledTimes(12);
  await press('Next');
  await tick(1);
  // The second page adds its 2 photos to the first 12.
  expect(load).toHaveBeenCalledTimes(14);
  // photo-0 and photo-13 are now the pair, so the box of photo-12 is locked.
  expect(screen.getAllByRole('checkbox')[0]).toBeDisabled();

  await press('Compare (2/2)');
  // Older first: photo-13 was taken on day 28 - 13 = 15.
  expect(
    within(screen.getByRole('dialog'))
      .getAllByText(/2026/)
      .map((p) => p.textContent),
  ).toEqual(['15.08.2026 · Back', '28.08.2026 · Front']);
  await userEvent.keyboard('{Escape}');

  await userEvent.click(screen.getAllByRole('button', { name: 'Open photo' })[0] ?? document.body);
  // Page two begins with index 12, and the keys lead to 11, 10 and back to 11, shown as 12. The
  // viewer thus steps through the whole list, not just the page.
  await userEvent.keyboard('{ArrowLeft}{ArrowLeft}{ArrowRight}');
  expect(within(screen.getByRole('dialog')).getByText('12 / 14')).toBeVisible();
  await userEvent.keyboard('{Escape}');

  await userEvent.click(screen.getByRole('combobox'));
  await userEvent.click(screen.getByRole('option', { name: 'Back' }));
  // The photo left is photo-13, which had been ticked; a count of 0 shows that the filter cleared
  // the choice.
  expect(screen.getAllByRole('checkbox')).toHaveLength(1);
  expect(screen.getByRole('button', { name: 'Compare (0/2)' })).toBeDisabled();
});

it("dates a photo by the client's own day, wherever the trainer sits", () => {
  stubBridge();
  vi.spyOn(ipc.clientMedia, 'loadPhoto').mockResolvedValue({ success: true, data: 'data:,' });
  // 03:30 UTC is 22:30 of the day before in New York, which is five hours behind in December.
  const photos = PHOTOS.slice(0, 1).map((p) => ({ ...p, captured_at: '2026-12-28T03:30:00Z' }));
  render(
    <ClientZoneContext value="America/New_York">
      <PhotoGallery photos={photos} scope="scope" />
    </ClientZoneContext>,
    { wrapper: withCache().wrapper },
  );
  expect(screen.getByText('27.12.2026 · Front')).toBeVisible();
});

it('closes a photo that the client deletes, and no arrow key opens another', async () => {
  stubBridge();
  vi.spyOn(ipc.clientMedia, 'loadPhoto').mockResolvedValue({ success: true, data: 'data:,' });
  const { wrapper } = withCache();
  const { rerender } = render(<PhotoGallery photos={PHOTOS} scope="scope" />, { wrapper });
  await userEvent.click(screen.getAllByRole('button', { name: 'Open photo' })[0] ?? document.body);
  expect(screen.getByRole('dialog')).toBeVisible();
  // Without photo-0, index 0 belongs to photo-1. A viewer that remembered the index would now show
  // that photo.
  rerender(<PhotoGallery photos={PHOTOS.slice(1)} scope="scope" />);
  await userEvent.keyboard('{ArrowRight}');
  expect(screen.queryByRole('dialog')).toBeNull();
});
