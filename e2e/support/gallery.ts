import type { Page } from 'playwright-core';
import { createServer } from 'vite';
import { bundles } from '../../scripts/bundles';
import { launchPlainBrowser } from './plain-browser';

export interface ServedGallery {
  /** Of the folder of pages, with its final slash. */
  readonly address: string;
  /** `look` is a theme and a flavour, such as `light-tallowbrink`. */
  open(look?: string): Promise<Page>;
  release(): Promise<void>;
}

export async function serveGallery(): Promise<ServedGallery> {
  const server = await createServer({
    ...bundles.renderer,
    server: { host: '127.0.0.1', port: 0 },
  });
  await server.listen();
  const browser = await launchPlainBrowser();
  const address = server.resolvedUrls?.local[0] ?? '';
  return {
    address,
    async open(look = '') {
      const page = await browser.newPage({ viewport: { width: 1440, height: 800 } });
      await page.goto(`${address}gallery.html#${look}`);
      await page.getByRole('heading', { name: 'Icons' }).waitFor();
      return page;
    },
    async release() {
      await browser.close();
      await server.close();
    },
  };
}
