import { createHash } from 'node:crypto';
import type { Pseudonym } from '@shared/error-reports/scrub';

export const pseudonym: Pseudonym = (id) =>
  id ? createHash('sha256').update(id).digest('hex').slice(0, 8) : undefined;
