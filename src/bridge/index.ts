import { publishBridge } from './publish';
import { connectBridgeShell } from './transport';

publishBridge(connectBridgeShell());
