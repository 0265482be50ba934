import type { Page } from 'playwright-core';
import { createServer } from 'vite';
import { afterAll, beforeAll, beforeEach } from 'vitest';
import { bundles } from '../../scripts/bundles';
import { launchPlainBrowser } from './plain-browser';

interface ServedGallery {
  /** Of the folder of pages, with its final slash. */
  readonly address: string;
  open(): Promise<Page>;
  release(): Promise<void>;
}

async function serveGallery(): Promise<ServedGallery> {
  const server = await createServer({
    ...bundles.renderer,
    server: { host: '127.0.0.1', port: 0 },
  });
  await server.listen();
  const browser = await launchPlainBrowser();
  const address = server.resolvedUrls?.local[0] ?? '';
  return {
    address,
    async open() {
      const page = await browser.newPage({ viewport: { width: 1440, height: 800 } });
      // Only the hook's own limit applies: the first visit has the server compile every module.
      await page.goto(`${address}gallery.html`, { timeout: 0 });
      await page.getByRole('heading', { name: 'Icons' }).waitFor({ timeout: 0 });
      return page;
    },
    async release() {
      await browser.close();
      await server.close();
    },
  };
}

/** Serves the gallery to the tests of a file, and hands each of them a fresh page of it. */
export function openGallery(use: (page: Page, gallery: ServedGallery) => void): void {
  let gallery: ServedGallery;
  let page: Page | undefined;
  beforeAll(async () => {
    gallery = await serveGallery();
  });
  afterAll(() => gallery?.release());
  beforeEach(async () => {
    await page?.close();
    page = await gallery.open();
    use(page, gallery);
  });
}
