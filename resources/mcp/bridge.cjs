// The connector that a desktop assistant starts. It speaks the Model Context Protocol on standard
// input and output and relays each request to the running application. It is copied into extension
// packages as it is, so it may use nothing but Node.js's own modules.
const { readFile } = require('node:fs/promises');
const { connect } = require('node:net');

const PARSE_ERROR = -32700;
const INVALID_REQUEST = -32600;
const UNAVAILABLE = -32000;
/** A little longer than the application itself waits for a tool. */
const TIMEOUT_MS = 125_000;
/** The application takes 20 from all assistants together, and turns away any more. */
const MAX_CONNECTIONS = 8;

const failure = (id, code, message) => ({ jsonrpc: '2.0', id, error: { code, message } });

/** One request per connection; the application ends it after its response. */
async function relay(message) {
  const file = await readFile(process.env.QUORVANDEL_CONNECTION_FILE, 'utf8');
  const { connectionId, endpoint, secret } = JSON.parse(file);
  const socket = connect(endpoint).setEncoding('utf8');
  socket.setTimeout(TIMEOUT_MS, () => socket.destroy());
  socket.write(`${JSON.stringify({ connectionId, secret, message })}\n`);
  let response = '';
  for await (const chunk of socket) response += chunk;
  return JSON.parse(response);
}

let connections = 0;
const waiting = [];

/** Relays at once while a connection is free, else as soon as one has ended. */
async function relayInTurn(message) {
  if (connections === MAX_CONNECTIONS) await new Promise((proceed) => waiting.push(proceed));
  else connections += 1;
  try {
    return await relay(message);
  } finally {
    const proceed = waiting.shift();
    if (proceed) proceed();
    else connections -= 1;
  }
}

/** Returns nothing for notifications and responses, which the protocol forbids answering. */
async function respond(line) {
  let message;
  try {
    message = JSON.parse(line);
  } catch {
    return failure(null, PARSE_ERROR, 'Ungültiges JSON.');
  }
  if (typeof message !== 'object' || message === null || Array.isArray(message)) {
    return failure(null, INVALID_REQUEST, 'Ungültige Anfrage.');
  }
  if (!('id' in message) || 'result' in message || 'error' in message) return undefined;
  return relayInTurn(message).catch(() =>
    failure(
      message.id,
      UNAVAILABLE,
      'Die App hat nicht geantwortet. Öffne sie, melde dich an und prüfe die KI-Verbindung.',
    ),
  );
}

// The assistant has gone; there is no one to report to.
process.stdout.on('error', () => process.exit());

async function serve(line) {
  const response = line.trim() && (await respond(line));
  if (response) process.stdout.write(`${JSON.stringify(response)}\n`);
}

// Only "\n" ends a message: JSON may hold Unicode's other line separators unescaped.
let unfinished = '';
process.stdin
  .setEncoding('utf8')
  .on('data', (chunk) => {
    const lines = (unfinished + chunk).split('\n');
    unfinished = lines.pop();
    for (const line of lines) void serve(line);
  })
  .on('end', () => serve(unfinished));
