// `npm run walk`: uses every control of every screen, as each role, in both languages, and beside a
// server that answers, is slow, refuses or is gone. That takes hours; more arguments go to Vitest:
// `npm run walk -- e2e/every-control/trainer -t "en, server answers"`.
process.env.QUORVANDEL_WALK = 'whole';
if (process.argv.length === 2) process.argv.push('e2e/every-control');
await import('./test.mjs');
