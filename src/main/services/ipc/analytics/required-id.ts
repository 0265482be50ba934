import { z } from 'zod';

/** An id argument whose absence is reported by name: "jobId is required". */
export const requiredId = (name: string) =>
  z.string(`${name} is required`).min(1, `${name} is required`);
