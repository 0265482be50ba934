/** How the server turns the readings of a goal's linked metrics into its current value. */
export const GOAL_REDUCERS = ['latest', 'average', 'sum', 'min', 'max'] as const;

export type GoalReducer = (typeof GOAL_REDUCERS)[number];
