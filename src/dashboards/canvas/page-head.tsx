import type { Dashboard } from '../../core/reports/dashboard/dashboard';
import { pageHeadTexts } from '../../core/reports/dashboard/dashboard-texts';
import type { Schedule } from '../../core/schedule/schedule';
import { classNames } from '../../ui/class-names';

interface PageHeadProps {
  dashboard: Dashboard;
  /** The dashboard's own project. */
  schedule: Schedule | null;
  /** The head that only paper shows, in place of the other. */
  print?: boolean;
}

/** The logo and the title over a dashboard. */
export function PageHead({ dashboard, schedule, print = false }: PageHeadProps) {
  const { header, subtitle, facts, dataDate } = pageHeadTexts(dashboard, schedule, print);
  const logo = dashboard.page?.logo;
  if (!print && !header && !subtitle && !logo) return null;
  return (
    <header className={classNames('page-head', print ? 'only-printed' : 'not-printed')}>
      {logo ? <img src={logo} alt="" /> : <HouseLogo />}
      <div>
        {header && <h2>{header}</h2>}
        {facts && <p>{facts}</p>}
        {subtitle && <p className="muted">{subtitle}</p>}
      </div>
      {dataDate && (
        <p className="page-date">
          <span className="muted">Data date</span>
          <b>{dataDate}</b>
        </p>
      )}
    </header>
  );
}

/** Both forms, of which the style sheet shows the one for the ground: that of paper is known only when it prints. */
function HouseLogo() {
  return (
    <>
      <img className="on-light" src="./vantrel-logo.png" alt="Vantrel 4D" />
      <img className="on-dark" src="./vantrel-logo-dark.png" alt="Vantrel 4D" />
    </>
  );
}
