import { TextInput, type TextInputProps } from './fields';

/**
 * A field that finds or filters. Escape empties it; in an empty one, the key does what it does around the field, such as
 * leaving it or closing the dialog. Its `title` is also its prompt, where it has no other.
 */
export function SearchInput({ value, onChange, onKeyDown, ...input }: TextInputProps) {
  return (
    <TextInput
      type="search"
      placeholder={input.title}
      spellCheck={false}
      {...input}
      value={value}
      onChange={onChange}
      onKeyDown={(event) => {
        if (event.key !== 'Escape' || value === '' || event.nativeEvent.isComposing) return onKeyDown?.(event);
        event.preventDefault();
        event.stopPropagation();
        onChange('');
      }}
    />
  );
}
