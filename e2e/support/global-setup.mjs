// Runs once before the window tests, so that none of them sees a stale or half-written build.
import { buildWhenStale } from '../../scripts/setup.mjs';

export const setup = buildWhenStale;
