import type { ZodType } from 'zod';
import { badRequest } from './refusal';
import type { ServerRequest } from './request';

/**
 * The request's JSON body in the shape of a schema; any other is refused with the name of the
 * invalid field.
 */
export function parsedBody<Body>(request: ServerRequest, schema: ZodType<Body>): Body {
  const { success, data, error } = schema.safeParse(request.json());
  if (success) return data;
  const [issue] = error.issues;
  throw badRequest(issue?.message ?? 'Invalid body', { field: issue?.path.join('.') });
}
