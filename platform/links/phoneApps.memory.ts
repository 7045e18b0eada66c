/** What a unit test has opened: the number, and the text if there was one. */
export const opened: string[][] = [];

export async function openDialer(number: string): Promise<void> {
  opened.push([number]);
}

export async function openMessages(number: string, text: string): Promise<void> {
  opened.push([number, text]);
}

export async function openMaps(address: string): Promise<void> {
  opened.push([address]);
}

export async function openPhoneApp(address: string): Promise<void> {
  opened.push([address]);
}

export async function shareText(text: string): Promise<void> {
  opened.push([text]);
}
