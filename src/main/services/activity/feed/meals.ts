/*
 * Yields the meals of a client's diary newest first, each summed up from its entries. It looks up
 * the newest entry below a limit, groups the days of one stride that ends there, yields them in
 * feed order and moves the limit down. Starting from an entry that exists lets it jump over gaps
 * of any length in one step.
 */
import { addDays, dateOnly, laterDay } from '@shared/days/civil-day';
import { z } from 'zod';
import { inFeedOrder } from './cursor';
import { buildNutritionMealRow } from './rows';
import { type FeedRequest, type FeedSource, throughEndOf } from './source';

const STRIDE_DAYS = 10;

const mealRollup = z.object({
  entry_date: z.string(),
  meal_type: z.string(),
  item_count: z.number(),
  calories: z.number().nullable(),
  protein_g: z.number().nullable(),
  carbs_g: z.number().nullable(),
  fat_g: z.number().nullable(),
});

/**
 * Both bounds are days and belong to the range, so a meal is never split between two strides.
 */
const mealRollups = ({ reader, userId }: FeedRequest, gte: string, lte: string) =>
  reader.aggregate({
    from: { nutrition_entries: { user_id: userId, entry_date: { gte, lte } } },
    sql: `SELECT substr(entry_date, 1, 10) AS entry_date,
        CAST(coalesce(meal_type, '') AS TEXT) AS meal_type, count(*) AS item_count,
        sum(calories) AS calories, sum(protein_g) AS protein_g,
        sum(carbs_g) AS carbs_g, sum(fat_g) AS fat_g
      FROM nutrition_entries GROUP BY 1, 2`,
    row: mealRollup,
  });

/** One event per day and meal. Grouped a stride at a time, since a limit would group the whole diary. */
export function* mealSource(request: FeedRequest): FeedSource {
  const { reader, userId, firstDay } = request;
  // Ends by the return below: once the limit has come down to the first day, no entry can be found
  // any more.
  for (let below = throughEndOf(request.lastDay); ; ) {
    const newest = reader.first('nutrition_entries', {
      where: { user_id: userId, entry_date: { gte: firstDay, lt: below } },
      orderBy: { entry_date: 'desc' },
    });
    if (!newest?.entry_date) return;
    const last = dateOnly(newest.entry_date);
    // From 2026-08-10 the limit moves to 2026-08-01, ten days with both ends. An entry without a
    // readable day becomes the limit itself, so the next search goes past it instead of finding it
    // again.
    below = last ? laterDay(addDays(last, 1 - STRIDE_DAYS), firstDay) : newest.entry_date;
    if (!last) continue;
    // Sorted here because the grouping doesn't promise the feed's order.
    yield* mealRollups(request, below, last)
      .flatMap((meal) => buildNutritionMealRow(meal, request) ?? [])
      .sort(inFeedOrder);
  }
}
