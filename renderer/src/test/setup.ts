import '@testing-library/jest-dom/vitest';
import '@/i18n';
import { cleanup, configure } from '@testing-library/react';
import { afterEach } from 'vitest';

afterEach(cleanup);

// The default of one second is too short for a large page on a busy machine.
configure({ asyncUtilTimeout: 15_000 });

// The test page has no layout: nothing ever changes its size or scrolls.
globalThis.ResizeObserver ??= class {
  observe() {}
  unobserve() {}
  disconnect() {}
};
Element.prototype.scrollIntoView ??= () => {};
