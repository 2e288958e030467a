/** A term, what it belongs to, and what it means, in plain text. */
type CourseGlossaryEntry = [term: string, category: string, definition: string];

/**
 * Entries of one category stand together, and their order matters to a reader: several definitions
 * lean on an earlier one, as progress override does on retained logic. The category is a plain
 * string, so a misspelt one compiles and simply becomes another category. Formulas and periods
 * given here also underlie the final questions, so change them together: the 28 and 42 days of the
 * 1999 FIDIC edition, the PERT formula, CPLI, and the duration forecast, where 24 months at a pace
 * of 0.80 become 24 / 0.80 = 30. The three parts are told apart by position alone.
 */
export const GLOSSARY: CourseGlossaryEntry[] = [
  [
    'Planned value (PV)',
    'EVM',
    'The budget of the work that the baseline wanted done by now. Older texts call it BCWS.',
  ],
  [
    'Earned value (EV)',
    'EVM',
    'The budget of the work that has been done by now, whatever that work has cost. Earned value management (EVM) compares it with the plan and with the cost. Older texts call it BCWP.',
  ],
  [
    'Actual cost (AC)',
    'EVM',
    'What the work done by now has cost, whether or not the invoices have been paid. Older texts call it ACWP.',
  ],
  ['Budget at completion (BAC)', 'EVM', 'The budget of all the work. It is what planned value adds up to in the end.'],
  [
    'Schedule variance (SV)',
    'EVM',
    'Earned value less planned value. Below zero, less work has been done than planned. It is an amount of money, so it does not say how many days you are late.',
  ],
  [
    'Cost variance (CV)',
    'EVM',
    'Earned value less actual cost. Below zero, the work done has cost more than its budget.',
  ],
  [
    'Schedule performance index (SPI)',
    'EVM',
    'Earned value divided by planned value. At 0.90, the work done by now has 90% of the budget of the work planned by now. On a late project it still ends at 1.00, because in the end all the planned work is done.',
  ],
  [
    'Cost performance index (CPI)',
    'EVM',
    'Earned value divided by actual cost. At 0.90, every dirham spent has bought work with a budget of 90 fils.',
  ],
  [
    'Estimate at completion (EAC)',
    'EVM',
    'What all the work is now expected to cost. If costs go on as they have so far, it is the budget at completion divided by the CPI. The budget less this estimate is the variance at completion (VAC).',
  ],
  [
    'Estimate to complete (ETC)',
    'EVM',
    'What the work still to be done is expected to cost: the estimate at completion less the actual cost.',
  ],
  [
    'To-complete performance index (TCPI)',
    'EVM',
    'The CPI that the remaining work needs if the project is to end on budget: the budget of the remaining work divided by the money left. Hold it against the CPI so far, and you see how likely that is.',
  ],
  [
    'Earned schedule (ES)',
    'EVM',
    'The time by which the baseline wanted as much done as has been done by now. If you have done by month 10 what was planned for month 8, your earned schedule is 8 months.',
  ],
  [
    'Schedule performance index in time (SPI(t))',
    'EVM',
    'Earned schedule divided by the time that has passed. With 8 months earned in 10, it is 0.80. Unlike SPI, it still shows the delay when a late project ends.',
  ],
  [
    'Estimate at completion in time (IEAC(t))',
    'EVM',
    'How long the project will take if it goes on at the same pace: the planned duration divided by SPI(t). At 0.80, a project planned for 24 months takes 30.',
  ],

  [
    'Time impact analysis (TIA)',
    'Forensic',
    'Takes the programme as it stood just before an event and adds the event to it, as a small network of its own called a fragnet. How far the completion date then moves is the effect of the event.',
  ],
  [
    'Impacted as-planned',
    'Forensic',
    'Adds delay events to the original baseline and reads how far the completion date moves. It is quick, and it leaves out everything else that has happened on site.',
  ],
  [
    'Windows analysis',
    'Forensic',
    'Divides the project into periods and asks of each one which chain of work decided the completion date, how many days were lost on it, and who lost them. It stands and falls with the records of each period.',
  ],
  [
    'As-planned versus as-built',
    'Forensic',
    'Compares the planned dates with the actual ones and explains the differences. It suits short and simple projects, where one can see what caused what.',
  ],
  [
    'Collapsed as-built',
    'Forensic',
    'Builds a network of what really happened, then takes one party’s delays out of it. What remains shows when the project would have finished without them.',
  ],
  [
    'SCL Delay and Disruption Protocol',
    'Forensic',
    'Guidance of the Society of Construction Law on extensions of time, delay analysis and disruption; its second edition is of 2017. It binds the parties only if their contract says so.',
  ],
  [
    'AACE 29R-03',
    'Forensic',
    'A recommended practice of AACE International that sorts the methods of delay analysis into nine protocols. Two experts who name the protocol know that they mean the same method.',
  ],
  [
    'Contemporaneous records',
    'Forensic',
    'What was written down when it happened: daily reports, photographs, minutes, monthly updates. Whoever judges a claim trusts them more than what is written for the claim.',
  ],

  [
    'Critical path',
    'CPM',
    'The chain of activities that decides how early the project can finish; there can be more than one. To finish earlier, you have to shorten it. The critical path method (CPM) finds it with a forward and a backward pass.',
  ],
  [
    'Forward pass',
    'CPM',
    'The calculation from the first activity to the last that finds how early each can start and finish. An activity with several predecessors waits for the one that lets it go last.',
  ],
  [
    'Backward pass',
    'CPM',
    'The calculation from the last activity back to the first that finds how late each can start and finish without delaying the project.',
  ],
  [
    'Total float',
    'CPM',
    'How long an activity can slip before the project, or a date imposed on it, is late. The activities of a chain share their float: what one of them uses is gone for those after it.',
  ],
  [
    'Free float',
    'CPM',
    'How long an activity can slip before it delays the early start of any activity that follows. It never exceeds total float on one calendar and without imposed dates.',
  ],
  [
    'Negative float',
    'CPM',
    'How far the schedule misses an imposed date. At −10 days, you either win back ten days on that chain or miss the date by ten.',
  ],
  [
    'Near-critical path',
    'CPM',
    'A chain with so little float that one bad week can make it critical. On a project of about two years, look at every chain with less than 10 to 15 days.',
  ],

  [
    'Physical percent complete',
    'Progress',
    'How much of the work has been done, measured on the work itself. With 4 km of a 10 km cable pulled, the pulling is 40% complete, however long it has taken.',
  ],
  [
    'Duration percent complete',
    'Progress',
    'How much of an activity’s duration is used up. It measures the calendar and not the work, so it suits only work that is done by being there, such as supervision.',
  ],
  [
    'Weightage',
    'Progress',
    'The share that an activity has in the progress of the whole project. All shares add up to 100%. They are usually taken from the budgets or the man-hours.',
  ],
  [
    'Rules of credit',
    'Progress',
    'Fixed shares of progress for steps that can be inspected. A cable might earn 60% when pulled, 30% when terminated and 10% when tested. Nobody has to guess a percentage.',
  ],
  [
    'Level of effort (LOE)',
    'Progress',
    'Support work that has no product of its own, such as site supervision or security. It earns progress as time passes, so it should weigh little.',
  ],

  [
    'Work breakdown structure (WBS)',
    'WBS',
    'The whole scope of the project, divided into deliverables until each can be planned, priced and controlled by itself. What stands under an element is all of that element and nothing else, which is called the 100% rule.',
  ],
  [
    'Organisation breakdown structure (OBS)',
    'WBS',
    'The people and departments of the project, arranged by who answers to whom. Together with the WBS, it shows who is responsible for which deliverable.',
  ],
  [
    'Cost breakdown structure (CBS)',
    'WBS',
    'The costs of the project, arranged by what the money is spent on, such as labour, plant and materials.',
  ],
  [
    'Control account',
    'WBS',
    'An element of the WBS with one person who is responsible for it. Its scope, budget and dates are controlled together, and its earned value is compared with its cost.',
  ],
  [
    'Work package',
    'WBS',
    'The lowest element of the WBS: the smallest deliverable that is planned, priced and controlled as one. The activities of the schedule stand under it.',
  ],

  [
    'Excusable delay',
    'Claims',
    'A delay for which the contract gives the contractor more time, called an extension of time (EOT). If the contract also pays for the longer stay, the delay is compensable too.',
  ],
  [
    'Concurrent delay',
    'Claims',
    'Also called concurrency: two delays at the same time, one caused by the employer and one by the contractor, each of which would have delayed completion by itself. Who then gets time and money depends on the contract and the law.',
  ],
  [
    'Delay register',
    'Claims',
    'A running list of all events that may delay the project: what happened and when, who is responsible, which activities it touches, how many days it may cost and when notice was given.',
  ],
  [
    'Prolongation cost',
    'Claims',
    'What it costs the contractor to stay on site longer: staff, offices, plant, insurance. It is money for the contractor. Delay damages, also called liquidated damages (LDs), go the other way, to the employer.',
  ],

  [
    'Contingency',
    'Risk',
    'Time or money held back for what may go wrong. It belongs in one visible reserve with an owner, not in small secret portions inside the durations.',
  ],
  [
    'Monte Carlo simulation',
    'Risk',
    'Calculates the schedule thousands of times, each time with other durations drawn at random from their ranges. The result is how likely each finish date is.',
  ],
  [
    'Three-point estimate (PERT)',
    'Risk',
    'An optimistic, a most likely and a pessimistic duration (O, M and P) in place of a single one. The expected duration is (O + 4M + P) ÷ 6.',
  ],
  [
    'P50 and P80',
    'Risk',
    'The dates by which the project finishes in 50% and in 80% of the runs of a simulation. The time between them is a common measure for the contingency.',
  ],

  [
    'FIDIC books',
    'Contract',
    'Standard construction contracts used all over the world. In the Red Book the employer designs, in the Yellow Book the contractor does, and in the Silver Book the contractor also carries most of the risk. Clauses and periods differ between the editions of 1999 and 2017.',
  ],
  [
    'Condition precedent',
    'Contract',
    'Something that must be done before a right exists. The usual example is the notice of a claim, for which the FIDIC books allow 28 days from when you knew, or should have known, of the event. The detailed claim is due 42 days from then in the 1999 edition, and 84 days in the 2017 edition.',
  ],
  [
    'Prevention principle',
    'Contract',
    'A rule of English law: an employer who keeps the contractor from finishing on time cannot charge damages for the delay that this causes. If the contract gives no extension of time for such a case, the completion date falls away. Time is then “at large”, and the contractor has a reasonable time to finish.',
  ],

  [
    'Lag',
    'Logic',
    'A wait that is built into the link between two activities, such as seven days for concrete to cure. The link itself ties a start or a finish to a start or a finish: FS, SS, FF or SF.',
  ],
  [
    'Lead',
    'Logic',
    'A negative lag. On a finish-to-start link, it has the next activity start some days before the first one is finished, though nobody on site can know that day in advance.',
  ],
  [
    'Open end',
    'Logic',
    'An activity without a predecessor or without a successor. A project should have two: its first activity and its last. At any other, a delay can disappear without moving the finish.',
  ],

  [
    'Data date',
    'Updating',
    'The day up to which progress has been recorded, also called the status date. What lies before it has happened; what lies after it is forecast.',
  ],
  [
    'Retained logic',
    'Updating',
    'A setting for work that has started before its predecessor was finished. The rest of that work waits until the predecessor is done.',
  ],
  [
    'Progress override',
    'Updating',
    'The opposite setting to retained logic. The rest of the work goes on at once, as if the link to the unfinished predecessor were not there.',
  ],

  [
    'Critical path length index (CPLI)',
    'Indices',
    'The working days left on the critical path plus its total float, divided by the working days left. Below 1.00, the remaining work has to go faster than planned. The DCMA assessment asks for at least 0.95.',
  ],
  [
    'Baseline execution index (BEI)',
    'Indices',
    'The number of activities finished by now, divided by the number that the baseline wanted finished by now. The DCMA assessment asks for at least 0.95.',
  ],

  [
    'Disruption',
    'Disruption',
    'Work that takes more man-hours than it should, because somebody or something gets in its way. It costs money even when the project finishes on time.',
  ],
  [
    'Measured mile',
    'Disruption',
    'A way to prove disruption. You compare the man-hours per metre, tonne or piece in an undisturbed period with those in a disturbed one, for the same kind of work.',
  ],

  [
    'Crashing',
    'Recovery',
    'Shortening critical activities by paying for it, with a second crew, overtime or more plant. You buy the cheapest critical day first, then check whether the critical path has moved.',
  ],
  [
    'Fast-tracking',
    'Recovery',
    'Doing work side by side that was planned one after the other. It costs little at first, and more if the early work has to be done again.',
  ],

  [
    'Resource levelling',
    'Resources',
    'Moving activities until the demand for people or plant fits what is available. The project may finish later for it.',
  ],
  [
    'Resource smoothing',
    'Resources',
    'Moving activities within their float to flatten the peaks of demand. The finish date stays, so a peak may still be higher than what is available.',
  ],

  [
    'Calendar',
    'Scheduling',
    'The days and hours at which an activity can be worked on. Ten working days end sooner on a six-day week than on a five-day week.',
  ],
  [
    'Constraint',
    'Scheduling',
    'A date imposed on an activity, such as “start on or after 1 March”. A hard constraint holds the date even if the logic says otherwise, and so hides a delay.',
  ],

  [
    'Baseline',
    'Baseline',
    'The agreed programme with its scope and budget, frozen so that progress can be measured against it. Being late is no reason for a new one.',
  ],
  [
    'DCMA 14-point assessment',
    'Quality',
    'Fourteen tests of whether a schedule is soundly built, such as how many activities lack logic. A schedule that passes them all can still be a bad plan.',
  ],
  [
    'S-curve',
    'Reporting',
    'A chart of progress or cost, added up over time. It usually rises slowly, then steeply, then slowly again, because a project has most work going on in its middle.',
  ],
];
