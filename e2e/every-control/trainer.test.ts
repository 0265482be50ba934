import { ControlWalk } from '../support/walk/control-walk';
import { signedInAs } from '../support/workstation';
import { UNMENDED } from './unmended';

const trainer = signedInAs('trainer');

new ControlWalk(trainer, 'trainer', 'Felix Seidel', UNMENDED).declare([
  {
    language: 'en',
    server: 'answers',
    screens: [
      'dashboard',
      'notifications',
      'client-list',
      'nutrition-template',
      'workout-session',
      'task-board',
    ],
  },
  { language: 'de', server: 'is slow', screens: ['chat-conversation', 'notes'] },
  { language: 'de', server: 'is gone', screens: ['settings-notifications', 'habits'] },
]);
