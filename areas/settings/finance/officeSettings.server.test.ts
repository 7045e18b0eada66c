/*
 * Follows the settings of the office to the places where they take effect. A finance admin sets
 * VAT and the service charge, a super admin the picture limit, and the developers' page the
 * remaining policies. Then a client and a tailor agree on a job, whose order and invoice must
 * carry the new rates, and the tailor's second picture must hit the new limit. The order of the
 * steps matters: the tailor's phone has to have received each setting used later before the job
 * begins.
 */
import { createPhone } from '@/backend/testing/phone';
import { runDevAction, serverAddress, signUpPerson } from '@/backend/testing/server';
import { openStaffPhone } from '@/backend/testing/staffPhone';
import { until } from '@/backend/testing/waiting';
import { openBusiness, openClient, rowsOf } from '@/backend/testing/workshops';
import { openWorkspacePhone } from '@/backend/testing/workspacePhone';

// Phones report here whom they can't reach by push.
jest.spyOn(console, 'log').mockImplementation();
jest.spyOn(console, 'warn').mockImplementation();

/**
 * Required inside a function, so that the modules load when the phone calls for them and not with
 * the test file.
 */
const loadOffice = () => ({
  ...(require('./globalFinance') as typeof import('./globalFinance')),
  ...(require('../settingsPage') as typeof import('../settingsPage')),
  ...(require('@/server/client') as typeof import('@/server/client')),
});

const loadConsole = () => ({
  ...(require('@/areas/console/catalog/catalogPolicy') as typeof import('@/areas/console/catalog/catalogPolicy')),
});

const loadTailor = () => ({
  ...(require('@/areas/brovik/money/sendProforma') as typeof import('@/areas/brovik/money/sendProforma')),
  ...(require('@/areas/brovik/orders/jobForm') as typeof import('@/areas/brovik/orders/jobForm')),
  ...(require('@/areas/brovik/orders/orders') as typeof import('@/areas/brovik/orders/orders')),
  ...(require('@/areas/brovik/orders/proformas') as typeof import('@/areas/brovik/orders/proformas')),
  ...(require('@/areas/brovik/orders/takeJob') as typeof import('@/areas/brovik/orders/takeJob')),
  ...(require('@/areas/brovik/policies/policies') as typeof import('@/areas/brovik/policies/policies')),
  ...(require('@/areas/brovik/requests/acceptance') as typeof import('@/areas/brovik/requests/acceptance')),
  ...(require('@/areas/brovik/requests/jobRequests') as typeof import('@/areas/brovik/requests/jobRequests')),
  ...(require('@/areas/brovik/showcase/catalog') as typeof import('@/areas/brovik/showcase/catalog')),
  ...(require('@/areas/brovik/showcase/entryForm') as typeof import('@/areas/brovik/showcase/entryForm')),
  ...(require('@/areas/brovik/showcase/entryMedia') as typeof import('@/areas/brovik/showcase/entryMedia')),
  ...(require('@/areas/brovik/workspace/frame') as typeof import('@/areas/brovik/workspace/frame')),
  ...(require('@/platform/media/imageLibrary') as typeof import('@/platform/media/imageLibrary.memory')),
});

const ends: (() => void)[] = [];
afterAll(() => {
  for (const end of ends) end();
});

/**
 * An empty role appoints nobody: the person stays an ordinary reader.
 */
async function openFinance(role: string) {
  const member = await signUpPerson('Ngozi Eze');
  if (role) await runDevAction('staff/setRoles', member.id, role);
  const phone = await createPhone(member, loadOffice);
  const page = phone.createSettingsPage();
  const form = phone.financeForm(page);
  ends.push(phone.followGlobalFinance(page), () => void phone.supabase.realtime.disconnect());
  // Before both documents have arrived a save would return silently, and the tests would read an
  // empty message.
  await until({ store: form }, phone.isLoaded);
  return {
    ...member,
    form,
    async save(changes: Partial<ReturnType<typeof form.getState>>) {
      form.setState(changes);
      await phone.saveGlobalFinanceSettings(page);
      return page.store.getState().message;
    },
  };
}

/** All that the page of the developers can set, too. */
async function setPolicies(values: Record<string, string>): Promise<void> {
  // One after the other, in the order of the keys.
  for (const [key, value] of Object.entries(values)) {
    await runDevAction('tailoring-policies/set', key, value);
  }
  const panel = await fetch(`${serverAddress()}/dev/tailoring-policies`);
  const rows = (await panel.json()) as { key: string }[];
  // The page must list vantic first and then exactly the keys given, in their order. A policy
  // added there without a value here fails this line.
  expect(rows.map(({ key }) => key)).toEqual(['vantic', ...Object.keys(values)]);
}

test('what the office sets holds for the next order, its invoice and the next picture', async () => {
  const [ann, bola] = [await openBusiness('Ann’s'), await openClient('Bola Ade')];
  const tailor = await openWorkspacePhone(ann, 'business', loadTailor);
  const { workspace } = tailor;
  // Read anew at each call, as the frame's state changes between the steps.
  const alert = () => tailor.frame.of(workspace).alert?.title;

  const finance = await openFinance('finance_admin');
  const reader = await openFinance('');
  // What is charged, not what nobody has ever typed in.
  expect(finance.form.getState()).toMatchObject({ vatPercent: '7.5', vanticPercent: '5' });
  // Stopped by the form itself: 101 is above the limit of 100.
  expect(await finance.save({ vatPercent: '101' })).toBe('Rates are numbers from 0 to 100');
  // Zero is a valid rate, so it passes the first check and is refused by the one for the service
  // charge.
  expect(await finance.save({ vatPercent: '10', vanticPercent: '0' })).toMatch('can’t be switched');
  const chosen = { currency: 'GHS', vatPercent: '10', vanticPercent: '4' };
  expect(await finance.save(chosen)).toBe('Global Finance settings saved ✓');
  // Looks at saved and not at the field, because only the listener fills saved: typing can't
  // satisfy this wait.
  await until({ store: reader.form }, ({ saved }) => saved.vanticPercent === '4');
  expect(reader.form.getState()).toMatchObject(chosen);
  expect(await reader.save({ currency: 'KES' })).toBe('Your role does not allow this.');
  // The refused save has replaced KES with the stored GHS.
  expect(reader.form.getState()).toMatchObject(chosen);
  // A changed phone can't go around the form.
  const settings = finance.client.from('orvanta_global_settings');
  // Written straight to the table, so the check in the form never runs and the server has to
  // refuse the negative rate by itself.
  const forged = await settings.update({ vatPercent: '-50' }).eq('id', 'finance').select();
  expect(forged.error?.message).toBe('The VAT rate is a number from 0 to 100.');
  // The rate is valid here, but the name is made up. The row must still show who really wrote it,
  // and a person without a role can read it.
  const signed = { vatPercent: '10', updatedBy: 'Nobody' };
  await settings.update(signed).eq('id', 'finance').throwOnError();
  expect(await rowsOf(reader, 'orvanta_global_settings', { id: 'finance' })).toMatchObject([
    { updatedBy: finance.id, vatPercent: '10' },
  ]);

  const chief = await openStaffPhone('super_admin', loadConsole);
  await chief.loadCcCatalogMediaPolicy(chief.page);
  const editor = chief.policyEditor(chief.page);
  expect(editor.getState()).toMatchObject({
    isConfigured: true,
    texts: { maxVideosPerEntry: '2' },
  });
  // The other limits are spread in first: setState merges only the top level, so texts would
  // otherwise lose them.
  editor.setState(({ texts }) => ({ texts: { ...texts, maxPicturesPerEntry: '1' } }));
  await chief.saveCcCatalogMediaPolicy(chief.page);
  expect(chief.messages.at(-1)).toBe('T/B Catalog media policy saved ✓');

  // Of these the order below shows only the effect of fgc. The wait for dgc proves that the
  // market's policy arrives as well.
  const rules = { marketVantic: '6', dgc: '4', orderIssues: '48', marketReturns: '24' };
  await setPolicies({ fgc: '3', ...rules });

  // The limit must have reached this phone before the pictures are picked, or the second one would
  // be measured against the earlier limit.
  await until(
    workspace,
    () => tailor.catalog.of(workspace).policy?.tier?.maxPicturesPerEntry === 1,
  );
  const { policies } = tailor;
  await until(workspace, () => policies.of(workspace).serviceChargePolicy.fgcPercent === 3);
  await until(workspace, () => policies.of(workspace).marketPolicy.dgcPercent === 4);

  // Taken from the clock, so that another run doesn't meet the same request.
  const id = `${Date.now()}office`;
  const request = {
    senderUid: bola.id,
    receiverUid: ann.id,
    title: 'Kaftan',
    fabricSource: 'tailor',
  };
  // The client asks, the tailor proposes the terms, the client approves. Each side writes its own
  // step, and only an approved request is accepted below.
  await bola.upsertBrovikJobRequest(id, { ...request, garmentType: 'Kaftan' });
  const terms = { proposalVersion: 1, labourAmount: 45_000, fabricCost: 38_000 };
  const proposed = await ann.upsertBrovikJobRequest(id, {
    ...{ ...request, ...terms, labourWithdrawalPercent: 50, fabricWithdrawalPercent: 100 },
    negotiationStatus: 'tailor_proposed',
  });
  // Sends back what the server returned for the proposal, so the approval carries the tailor's
  // terms.
  await bola.upsertBrovikJobRequest(id, { ...proposed, negotiationStatus: 'client_approved' });
  const asked = () => tailor.jobRequests.of(workspace).jobRequests[0];
  // The approval was made on the client's side, so the tailor's phone has to hear of it first.
  await until(workspace, () => asked()?.negotiationStatus === 'client_approved');
  await tailor.acceptJobRequest(workspace, asked()!);
  tailor.editJob(workspace, { dueDate: '15/02/2031' });
  await tailor.saveOrderDraft(workspace);
  await tailor.openOrder(workspace);
  const [order] = await bola.listOrdersForClient(bola.id);
  // Labour is 45,000 and fabric 38,000. VAT is 10% of the labour, 4,500, the service charge 4% of
  // it, 1,800, and fgc 3% of the fabric, 1,140. Together that makes 90,440. The currency stays
  // naira although the office chose GHS.
  expect(order).toMatchObject({
    ...{ currency: 'NGN', vatAmount: 4500, vanticAmount: 1800, fgcAmount: 1140 },
    totalAmount: 90_440,
  });

  await until(workspace, () => tailor.proformas.of(workspace).businessProformas.length === 1);
  await tailor.sendProformaInApp(workspace, tailor.proformas.of(workspace).businessProformas[0]!);
  expect(alert()).toBe('PI Sent');
  // The invoice must ask for the very total of the order, and reach the client's own rows.
  expect(await rowsOf(bola, 'cofra_receivables', { order_id: order?.id })).toMatchObject([
    { currency: 'NGN', total: 90_440, status: 'sent_awaiting_payment' },
  ]);

  tailor.startCatalogEntry(workspace);
  const picture = { uri: 'data:image/png;base64,QSBmaWxt', mime: 'image/png', name: '' };
  // Two picks wait in the library, one for each upload. With a limit of 1 the first becomes the
  // front picture, and the second gives null and an alert.
  tailor.nextPicks.push(picture, picture);
  expect(await tailor.uploadCatalogMedia(workspace, 'image')).toMatchObject({ label: 'Front' });
  expect(await tailor.uploadCatalogMedia(workspace, 'image')).toBeNull();
  expect(alert()).toBe('Catalog Media Limit');
});
