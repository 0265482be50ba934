// `npm run gallery`: every control of the UI kit with its states, in both themes and flavours.
// Served while developing only; no build holds it.
import { installPackages, root } from './setup.mjs';

installPackages();
const { createServer, runnerImport } = await import('vite');
const { module } = await runnerImport(`${root}/scripts/bundles.ts`);
const server = await createServer({
  ...module.bundles.renderer,
  server: { host: '127.0.0.1', port: 0 },
});
await server.listen();
console.log(`Open ${server.resolvedUrls.local[0]}gallery.html`);
