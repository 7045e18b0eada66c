/** Stands in for the device's clipboard in unit tests. */
export const clipboard = { text: '' };

export async function copyText(text: string): Promise<void> {
  clipboard.text = text;
}

export const readCopiedText = async (): Promise<string> => clipboard.text;
