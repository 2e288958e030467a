import { isMobileDevice, isNativeShell } from './device';

/** Lets the user choose a file of the accepted kinds, such as ".xer,.xml"; null when nothing is chosen. */
export function pickFile(accept: string): Promise<File | null> {
  const input = document.createElement('input');
  input.type = 'file';
  input.hidden = true;
  // Pickers on phones grey out files whose kind they do not know, so there every file is offered.
  if (!isMobileDevice()) input.accept = accept;
  document.body.append(input);
  return new Promise((resolve) => {
    const finish = (file: File | null) => {
      input.remove();
      resolve(file);
    };
    input.addEventListener('change', () => finish(input.files?.[0] ?? null));
    input.addEventListener('cancel', () => finish(null));
    input.click();
  });
}

/** Offers generated data as a file: a download, or on the phone a file in Documents with the share sheet. */
export function saveBlob(name: string, data: Blob | BlobPart, type = 'application/octet-stream'): void {
  const blob = data instanceof Blob ? data : new Blob([data], { type });
  if (isNativeShell()) {
    saveToDevice(name, blob).catch((error: Error) => window.alert(`Could not save ${name}: ${error.message}`));
    return;
  }
  const address = URL.createObjectURL(blob);
  clickDownload(address, name);
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
}

/** Collects the parts of a large file. Each is turned into bytes as it comes; all at once would hold up the page. */
export function fileParts(): { add: (part: BlobPart) => void; blob: (type: string) => Promise<Blob> } {
  const parts: Blob[] = [];
  return { add: (part) => parts.push(new Blob([part])), blob: (type) => readable(new Blob(parts, { type })) };
}

/** A browser that has no room for some bytes says so only when they are read, and drops their download in silence. */
async function readable(blob: Blob): Promise<Blob> {
  try {
    await blob.slice(-1).arrayBuffer();
    return blob;
  } catch (cause) {
    throw new Error('The browser has no room for so large a file at the moment. Try again in a minute.', { cause });
  }
}

/** Offers what a data address holds, such as an image, as a file. */
export function saveDataUrl(name: string, address: string): void {
  if (!isNativeShell()) {
    clickDownload(address, name);
    return;
  }
  fetch(address)
    .then((response) => response.blob())
    .then((blob) => saveToDevice(name, blob))
    .catch(() => {});
}

function clickDownload(address: string, name: string): void {
  const link = document.createElement('a');
  link.href = address;
  link.download = name;
  link.rel = 'noopener';
  link.hidden = true;
  document.body.append(link);
  link.click();
  setTimeout(() => link.remove(), 1000);
}

export function readAsBase64(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => {
      const address = String(reader.result);
      resolve(address.slice(address.indexOf(',') + 1));
    };
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(blob);
  });
}

/** Writes a file into the phone's Documents and opens the share sheet for it. */
export async function saveToDevice(name: string, blob: Blob): Promise<void> {
  const [{ Directory, Filesystem }, { Share }] = await Promise.all([
    import('@capacitor/filesystem'),
    import('@capacitor/share'),
  ]);
  const safeName = name.replace(/[\\/:*?"<>|]+/g, '_');
  const { uri } = await Filesystem.writeFile({
    path: `Vantrel 4D/${safeName}`,
    data: await readAsBase64(blob),
    directory: Directory.Documents,
    recursive: true,
  });
  // The file is written; whether it is also shared is up to the user.
  await Share.share({ title: safeName, url: uri }).catch(() => {});
}
