import { publishBridge } from './publish';
import { connectBridgeShell } from './transport';

publishBridge(connectBridgeShell());

// The page still waits for its scripts. Each of them writes numbers and reads what is stored, which
// takes longest the first time.
setTimeout(() => [new Intl.DateTimeFormat(), localStorage.length]);
