/** A thin bar, filled to a share from 0 to 1. */
export function ProgressBar({ share, tone }: { share: number; tone?: 'grn' }) {
  return (
    <div className="progress" aria-hidden>
      <div className={tone} style={{ width: `${share * 100}%` }} />
    </div>
  );
}
