/*
 * Checks that a route table rejects names differing only in their placeholders, and that its error
 * names the second.
 */
import { expect, test } from 'vitest';
import { noContent } from './reply';
import { RouteTable, route } from './routes';

test('two files cannot serve one route, whatever they call its placeholders', () => {
  const routes = [
    route('GET /plans/:id', () => noContent),
    route('GET /plans/:planId', () => noContent),
  ];
  expect(() => new RouteTable(routes)).toThrow('Two routes serve GET /plans/:planId');
});
