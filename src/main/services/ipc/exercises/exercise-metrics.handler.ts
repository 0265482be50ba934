/*
 * Checks and routes the requests that read and change exercise metrics. Each entry pairs a schema
 * for its arguments with a run function that gets the parsed values and passes them to the
 * exercise modules. The two reads return what those modules give, while the write for one client
 * is also announced through a broadcast.
 */
import { z } from 'zod';
import { broadcast } from '../../broadcast';
import {
  getExerciseMetricOverrideForClientExercise,
  listExerciseMetricOverridesOfClient,
  upsertExerciseMetricOverrideForClient,
} from '../../exercises/metric-overrides';
import { patchMetricsSchema } from '../../exercises/patch-metrics-schema';
import { writeAndAnnounce } from '../announce';
import { pathId } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import { unlabelled } from '../failure';
import type { RequestTable } from '../request-table';

/**
 * The shape of metricsSchema is left open here, so patchMetricsSchema receives it unchecked. The
 * expectedUpdatedAt text is required, and a patch without it does not pass.
 */
const schemaPatch = z.object({
  exerciseId: pathId,
  metricsSchema: z.unknown(),
  expectedUpdatedAt: z.string(),
});

/**
 * Metrics must be an array of strings, but may be empty, and the names are not compared with a
 * list here.
 */
const override = z.object({
  clientContractId: pathId,
  exerciseId: pathId,
  metrics: z.array(z.string()),
});

/** Which metrics are logged for an exercise: by everybody, or by one client. */
export class ExerciseMetricsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    patchExerciseMetricsSchema: {
      label: 'Failed to save the metrics',
      args: z.tuple([schemaPatch]),
      run: ([patch]) => patchMetricsSchema(patch),
      failure: unlabelled('[IPC] exercises:patchMetricsSchema failed:'),
    },
    getExerciseMetricOverride: {
      label: 'Failed to load the metric override',
      args: z.tuple([z.object({ clientUserId: pathId, exerciseId: pathId })]),
      run: ([query]) => getExerciseMetricOverrideForClientExercise(query),
    },
    listExerciseMetricOverrides: {
      label: 'Failed to load the metric overrides',
      args: z.tuple([pathId]),
      run: ([clientUserId]) => listExerciseMetricOverridesOfClient(clientUserId),
    },
    upsertExerciseMetricOverride: {
      label: 'Failed to save the metric override',
      args: z.tuple([override]),
      // The write and the broadcast are handed over as functions, so writeAndAnnounce decides when
      // each runs, and the broadcast sends the change it is given.
      run: ([input], context) =>
        writeAndAnnounce(
          context,
          () => upsertExerciseMetricOverrideForClient(input),
          (change) => broadcast('onExerciseMetricOverridesChanged', change),
        ),
    },
  };
}
