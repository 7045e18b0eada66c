import type { Area } from '../area';
import { checkFundings } from './fundings';
import { heldMoneyPanel } from './heldMoneyPanel';
import { createProvider } from './provider';
import { walletPanel } from './walletPanel';
import { answerWallet } from './walletRoutes';

const minute = 60_000;

export const wallet: Area = {
  answerPaths(answer, backend) {
    const provider = createProvider(backend);
    answerWallet(answer, backend, provider);
    const check = () =>
      checkFundings(backend.database, provider).catch((error) => console.warn('[Cofra]', error));
    setInterval(() => void check(), minute).unref();
  },
  panels: [walletPanel, heldMoneyPanel],
};
