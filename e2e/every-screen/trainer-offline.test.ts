/*
 * Walks all listed tab screens and one client's panels in German while the server is offline.
 * Errors that the transport-noise test recognises are passed to the walk as expected.
 */
import { isTransportNoiseMessage } from '@shared/sdk/transport-noise';
import { beforeAll } from 'vitest';
import { TAB_SCREENS } from '../support/walk/screens';
import { Walk } from '../support/walk/walk';
import { signedInAs } from '../support/workstation';

const trainer = signedInAs('trainer');
const walk = new Walk(trainer, {
  name: 'trainer-offline',
  role: 'trainer',
  language: 'de',
  theme: 'dark',
  expectsError: isTransportNoiseMessage,
});

beforeAll(() => trainer.server.goOffline());

walk.tabs(TAB_SCREENS, { client: 'Felix Seidel' });
walk.panels('Felix Seidel');
