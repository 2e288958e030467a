/** The sign of how a task is scheduled: by its links, or by the hand of a planner. */
export function TaskModeIcon({ manual = false }: { manual?: boolean }) {
  return (
    <svg className={manual ? 'taskmode manual' : 'taskmode'} width="16" height="16" viewBox="0 0 16 16" aria-hidden>
      {manual ? (
        <>
          <path d="M9.5 3.5h-7v9h7M7 6l2 2-2 2" />
          <circle cx="12.5" cy="8" r="1.25" />
        </>
      ) : (
        <path d="M2 6.5h6.5V4L13.5 8l-5 4V9.5H2z" />
      )}
    </svg>
  );
}
