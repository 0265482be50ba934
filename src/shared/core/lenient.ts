/** Schema pieces that drop what is wrong instead of refusing what surrounds it. */
import { z } from 'zod';

export const upTo = (max: number) => z.number().min(0).max(max);

export const ifValid = <T extends z.ZodType>(schema: T) => schema.optional().catch(undefined);

/** Other writers store null for what isn't set; the schema then sees it as missing. */
export const orNull = <T extends z.ZodType>(schema: T) =>
  z.preprocess((value) => value ?? undefined, schema);

/** The valid ones among the first `limit` entries; a negative limit takes the last. */
export const validEntries = <T>(entry: z.ZodType<T>, limit: number) =>
  z
    .array(z.unknown())
    .transform((list) =>
      (limit < 0 ? list.slice(limit) : list.slice(0, limit)).flatMap(
        (each) => entry.safeParse(each).data ?? [],
      ),
    );
