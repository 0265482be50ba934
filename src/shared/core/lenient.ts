/** Schema pieces that drop what is wrong instead of refusing what surrounds it. */
import { z } from 'zod';

export const upTo = (max: number) => z.number().min(0).max(max);

export const ifValid = <T extends z.ZodType>(schema: T) => schema.optional().catch(undefined);

/** Other writers store null for what isn't set; the schema then sees it as missing. */
export const orNull = <T extends z.ZodType>(schema: T) =>
  z.preprocess((value) => value ?? undefined, schema);

/** In a reply of the server, null stands for whatever is empty, such as the sum of no rows. */
export const textOrEmpty = orNull(z.string().default(''));
export const countOrZero = orNull(z.number().default(0));

/**
 * A list in a reply of the server. An entry that can't be used costs only itself, and the log names
 * its faulty fields, never their values. A reply without the list is a failure, not an empty one.
 */
export const serverList = <Entry extends z.ZodType>(entry: Entry) =>
  z
    .array(z.unknown())
    .nullable()
    .transform((list) => {
      const faults = new Set<string>();
      const usable = (list ?? []).flatMap((each): z.output<Entry>[] => {
        const { success, data, error } = entry.safeParse(each);
        if (success) return [data];
        for (const { path, code } of error.issues) faults.add(`${path.join('.')}: ${code}`);
        return [];
      });
      if (faults.size > 0) console.warn('[Server] Entries of a list are left out:', [...faults]);
      return usable;
    });

/** The valid ones among the first `limit` entries; a negative limit takes the last. */
export const validEntries = <T>(entry: z.ZodType<T>, limit: number) =>
  z
    .array(z.unknown())
    .transform((list) =>
      (limit < 0 ? list.slice(limit) : list.slice(0, limit)).flatMap(
        (each) => entry.safeParse(each).data ?? [],
      ),
    );
