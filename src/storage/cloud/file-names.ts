/** Names the files of one kind after the ids of their records. */
interface FileNames {
  nameOf: (id: string) => string;
  /** Null for a file of another kind. */
  idOf: (name: string) => string | null;
}

export const projectFiles = fileNames('', '.vantrel.json');
export const dashboardFiles = fileNames('dashboard-', '.json');

function fileNames(prefix: string, suffix: string): FileNames {
  const nameOf = (id: string) => prefix + escaped(id) + suffix;
  const idOf = (name: string) => {
    const id = unescaped(name.slice(prefix.length, -suffix.length));
    return id !== '' && nameOf(id) === name ? id : null;
  };
  return { nameOf, idOf };
}

/**
 * Ids as the application makes them stay as they are. OneDrive refuses many other characters and does not tell
 * capitals from small letters; and without dots, no id can make its file look like one of the other kind.
 */
function escaped(id: string): string {
  return id.replace(/[^a-z0-9-]/g, (character) => `_${character.charCodeAt(0).toString(16).padStart(4, '0')}`);
}

function unescaped(text: string): string {
  return text.replace(/_([0-9a-f]{4})/g, (_, code) => String.fromCharCode(Number.parseInt(code, 16)));
}
