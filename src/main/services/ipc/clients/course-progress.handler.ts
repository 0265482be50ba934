/*
 * Answers one request, a client's course progress, by handing the mirror reader and the client's
 * id to clientCourseProgress; an empty id is refused before that.
 */
import { z } from 'zod';
import { clientCourseProgress } from '../../courses/course-progress';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { BaseIpcHandler } from '../base-ipc-handler';
import type { RequestTable } from '../request-table';

export class CourseProgressIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getClientCourseProgress: {
      label: 'Load course progress',
      args: z.tuple([z.string().min(1)]),
      run: ([clientId]) => clientCourseProgress(mirrorReader, clientId),
    },
  };
}
