/*
 * Gives back a function that finds the reference to pay, closes the request's detail and opens the
 * wallet with that reference.
 */
import { useMainApp } from '@/navigation/feature/MainApp';
import type { BrovikClientPaymentRequest } from '../../records/money/paymentRequests';
import { frame } from '../../workspace/frame';
import { useWorkspace } from '../../workspace/screens/useWorkspace';
import { referenceToPay } from '../clientCenter';

/** Opens the wallet where a payment request is paid. It leads back here. */
export function useOpenCofra() {
  const workspace = useWorkspace();
  const mainApp = useMainApp();
  return (request: BrovikClientPaymentRequest) => {
    const receivableRef = referenceToPay(workspace, request);
    // Without a reference nothing happens, and the detail stays open.
    if (!receivableRef) return;
    // Closed before the wallet has opened, so it stays closed even if that fails.
    frame.change(workspace, { clientCofraRequestDetail: null });
    mainApp
      .openWallet({ receivableRef })
      .catch((error) => console.warn('[BrovikManagerNative] wallet not opened', error));
  };
}
