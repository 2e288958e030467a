import { FileUp } from 'lucide-react';
import { useState } from 'react';
import { isMobileDevice } from '../../platform/device';

interface FileFieldProps {
  label: string;
  /** The endings of the files that it is for, such as ".xlsx,.csv". */
  accept: string;
  onChoose: (file: File) => void;
}

/** Takes a file that is chosen or dropped on it. The same one can be chosen again, as it may have changed since. */
export function FileField({ label, accept, onChoose }: FileFieldProps) {
  const [name, setName] = useState('');
  return (
    <label className="p6-drop">
      <FileUp size={18} aria-hidden />
      <span>
        <b>{label}</b>
        <span className="muted">{name || 'Choose a file, or drop it here.'}</span>
      </span>
      <input
        type="file"
        aria-label={label}
        // Pickers on phones grey out files whose kind they do not know.
        accept={isMobileDevice() ? undefined : accept}
        onChange={({ currentTarget: field }) => {
          const file = field.files?.[0];
          field.value = '';
          if (!file) return;
          setName(file.name);
          onChoose(file);
        }}
      />
    </label>
  );
}
