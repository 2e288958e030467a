interface RowLinkProps {
  /** What it does, such as "edit". */
  verb: string;
  /** The name of what the row shows: there are many rows. */
  of: string;
  /** Without it the link rests. */
  onClick: (() => void) | undefined;
}

/** A word in a row of a list that does something with what the row shows. */
export function RowLink({ verb, of, onClick }: RowLinkProps) {
  return (
    <button
      type="button"
      className="link"
      aria-label={`${verb} ${of}`}
      aria-disabled={!onClick}
      // The second press of a double click would meet the next row, when this one has gone.
      onClick={({ detail }) => detail < 2 && onClick?.()}
    >
      {verb}
    </button>
  );
}
