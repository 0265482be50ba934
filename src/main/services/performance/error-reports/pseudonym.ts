/*
 * Shortens an id's hash to eight characters; an empty id gives undefined.
 */
import type { Pseudonym } from '@shared/error-reports/scrub';
import { sha256 } from '../../sha256';

export const pseudonym: Pseudonym = (id) => (id ? sha256(id).slice(0, 8) : undefined);
