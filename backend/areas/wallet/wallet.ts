import type { Area } from '../area';
import { walletPanel } from './walletPanel';

export const wallet: Area = { panels: [walletPanel] };
